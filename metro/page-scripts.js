/**
 * Cuts the page's main script into several: browsers read and compile them side by side. The first has all that
 * opens the storage, and runs while the others are still on their way.
 */
const { createHash } = require('node:crypto');

/** For what must be there, or the page would open slowly or not at all. */
function found(thing, what) {
  if (thing) return thing;
  throw new Error(`metro/page-scripts.js finds no ${what}: Metro writes it in another way now`);
}

/** How many follow the first; about equal in size. */
const OTHERS = 3;

// The page runs nearly all of its code as it opens, but browsers keep compiled only what runs while a file loads.
// By this line they compile the rest of it as well, beside the page's own work, and keep that.
const COMPILE_ALL = '//# allFunctionsCalledOnLoad\n';

/** A script of nothing but ASCII is read in half the time. Few of its letters are others. */
const escapeLetters = (script) =>
  script.replace(
    /[^\0-\x7f]/g,
    (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );

/** A module's definition ends with its number and those of the modules that it may ask for. */
const ENDS = /,(\d+),(\[[\d,]*\]|\{[^{}]*(?:\{[^{}]*\})?\})\);$/gm;

const readEnds = (script) =>
  Array.from(script.matchAll(ENDS), ([, id, asked]) => ({
    id: Number(id),
    asks: Object.values(JSON.parse(asked)).filter(Number.isInteger),
  }));

/** Everything that these modules may ask for, and themselves. */
function reach(modules, ids) {
  const reached = new Set(ids);
  for (const id of reached) modules.get(id)?.asks.forEach((asked) => reached.add(asked));
  return reached;
}

/** Modules are numbered in the order in which they are asked for first: `last` ends those of the start. */
function cut(script, last) {
  const end = script.search(/^__r\(/m);
  found(end > 0, 'line that runs a module');
  const runs = script.slice(end);
  const modules = script
    .slice(0, end)
    .trimEnd()
    .split(/\n(?=__d\()/)
    .map((text) => ({ text, ...found(readEnds(text).at(-1), 'number at the end of a module') }));
  const ran = Array.from(runs.matchAll(/^__r\((\d+)\)/gm), ([, id]) => Number(id));
  const before = reach(new Map(modules.map((module) => [module.id, module])), ran.slice(0, -1));

  const first = [];
  const others = [];
  for (const { id, text } of modules) (id <= last || before.has(id) ? first : others).push(text);
  first.push(runs);

  const size = others.join('').length / OTHERS;
  const parts = Array.from({ length: OTHERS }, () => []);
  let filled = 0;
  for (const text of others) {
    parts[Math.min(OTHERS - 1, Math.floor(filled / size))].push(text);
    filled += text.length;
  }
  return [first, ...parts].map((part) => part.join('\n'));
}

/** A script as browsers are given it: a name of its own for every content, so that they may keep it for good. */
function written(file, name, script, metadata) {
  const source = COMPILE_ALL + escapeLetters(script);
  const hash = createHash('md5').update(source).digest('hex');
  const filename = file.filename.replace(/[^/]*$/, `${name}-${hash}.js`);
  return { ...file, filename, source, metadata: { ...file.metadata, ...metadata } };
}

/** Runs in the page: whoever comes by a link to a chat needs its code as soon as the rest. */
const fetchForLink = `(src)=>{
  if (!location.pathname.startsWith('/chat/')) return;
  document.head.append(Object.assign(document.createElement('script'),{src}));
}`;

/** For src/web/async-require.js: where to find what lazy subjects share, and which of them can do without it. */
function describeShared(shared, files) {
  const held = new Set(readEnds(shared.source).map(({ id }) => id));
  const needsIt = ({ source }) =>
    readEnds(source).some(({ asks }) => asks.some((id) => held.has(id)));
  const lazy = files.filter(({ type, metadata }) => type === 'js' && metadata.isAsync);
  const address = ({ filename }) => `/${filename}`;
  const alone = lazy.filter((file) => !needsIt(file)).map(address);
  const code = JSON.stringify({ file: address(shared), alone });
  return `self.sharedCode=${code};(${fetchForLink})(self.sharedCode.file);`;
}

/**
 * The files of an exported page, with several in the place of the main script. What only lazy subjects share doesn't
 * come with the first picture.
 */
function cutMainScript(files, last) {
  const isMain = ({ type, metadata }) =>
    type === 'js' && metadata.requires?.length > 0 && !metadata.isAsync;
  const main = found(files.find(isMain), 'main script');
  const isCommon = ({ filename }) => /\/__common-[^/]*$/.test(filename);
  const common = found(files.find(isCommon), 'script of what lazy subjects share');
  const shared = written(common, 'shared', common.source, { isAsync: true });

  const [first, ...others] = cut(main.source, last);
  const scripts = { start: `${describeShared(shared, files)}\n${first}` };
  for (const [place, script] of others.entries()) scripts[`app${place + 1}`] = script;

  let requires = main.metadata.requires.filter((name) => name !== common.filename);
  const parts = Object.entries(scripts).map(([name, script]) => {
    const part = written(main, name, script, { requires });
    requires = [part.filename];
    return part;
  });
  return files.flatMap((file) => (file === main ? parts : file === common ? shared : file));
}

module.exports = { cutMainScript };

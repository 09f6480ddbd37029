/**
 * Splits the page's main script into several, which browsers read and compile in parallel. The
 * first opens the storage and runs while the others still load.
 */
const { createHash } = require('node:crypto');

/** Fails the build if Metro's output has changed: the page would open slowly or not at all. */
function found(thing, what) {
  if (thing) return thing;
  throw new Error(`metro/page-scripts.js finds no ${what}: Metro writes it in another way now`);
}

/** The number of scripts after the first, about equal in size. */
const OTHERS = 3;

// Browsers cache compiled code only for functions that run while a file loads. This line makes them
// compile and cache the whole file, in the background: the page needs most of it at start.
const COMPILE_ALL = '//# allFunctionsCalledOnLoad\n';

/** Browsers read a pure ASCII script twice as fast, and few letters need an escape. */
const escapeLetters = (script) =>
  script.replace(
    /[^\0-\x7f]/g,
    (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );

/** A module's definition ends with its id and the ids of its dependencies. */
const ENDS = /,(\d+),(\[[\d,]*\]|\{[^{}]*(?:\{[^{}]*\})?\})\);$/gm;

const readEnds = (script) =>
  Array.from(script.matchAll(ENDS), ([, id, asked]) => ({
    id: Number(id),
    asks: Object.values(JSON.parse(asked)).filter(Number.isInteger),
  }));

/** The ids of these modules and of all their dependencies, direct and indirect. */
function reach(modules, ids) {
  const reached = new Set(ids);
  for (const id of reached) modules.get(id)?.asks.forEach((asked) => reached.add(asked));
  return reached;
}

/** Module ids follow the order of the first import: `last` is the last module needed at start. */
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

/** The script as served. Its name has a hash of its content, so browsers may cache it forever. */
function written(file, name, script, metadata) {
  const source = COMPILE_ALL + escapeLetters(script);
  const hash = createHash('md5').update(source).digest('hex');
  const filename = file.filename.replace(/[^/]*$/, `${name}-${hash}.js`);
  return { ...file, filename, source, metadata: { ...file.metadata, ...metadata } };
}

/** Runs in the page: a chat that is opened by a link needs the shared code at once. */
const fetchForLink = `(src)=>{
  if (!location.pathname.startsWith('/chat/')) return;
  document.head.append(Object.assign(document.createElement('script'),{src}));
}`;

/** For async-require.js: the file that lazy subjects share, and those that don't need it. */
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
 * Returns the files of an exported page with the main script split. Code that only lazy subjects
 * share isn't loaded at start.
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

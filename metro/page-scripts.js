/**
 * Cuts the page's main script into several: browsers read and compile them side by side. The first has all that
 * opens the storage, and runs while the others are still on their way.
 */
const { createHash } = require('node:crypto');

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
function readModule(text) {
  const [, id, asked] = /,(\d+),(\[[\d,]*\]|\{[^{}]*(?:\{[^{}]*\})?\})\);$/.exec(text);
  return { text, id: Number(id), asks: Object.values(JSON.parse(asked)).filter(Number.isInteger) };
}

/** Everything that these modules may ask for, and themselves. */
function reach(modules, ids) {
  const reached = new Set(ids);
  for (const id of reached) modules.get(id)?.asks.forEach((asked) => reached.add(asked));
  return reached;
}

/** Modules are numbered in the order in which they are asked for first: `last` ends those of the start. */
function cut(script, last) {
  const end = script.search(/^__r\(/m);
  const runs = script.slice(end);
  const modules = script
    .slice(0, end)
    .trimEnd()
    .split(/\n(?=__d\()/)
    .map(readModule);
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

/** The files of an exported page, with several in the place of the main script. */
function cutMainScript(files, last) {
  const main = files.find(
    ({ type, metadata }) => type === 'js' && metadata.requires?.length > 0 && !metadata.isAsync,
  );
  let { requires } = main.metadata;
  const parts = cut(main.source, last).map((part, number) => {
    const source = COMPILE_ALL + escapeLetters(part);
    const hash = createHash('md5').update(source).digest('hex');
    const filename = main.filename.replace(
      /[^/]*$/,
      `${number === 0 ? 'start' : `app${number}`}-${hash}.js`,
    );
    const file = { ...main, filename, source, metadata: { ...main.metadata, requires } };
    requires = [filename];
    return file;
  });
  return files.flatMap((file) => (file === main ? parts : file));
}

module.exports = { cutMainScript };

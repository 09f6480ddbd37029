/**
 * SQLite's worker. Fetches and compiles the WebAssembly while the worker's other code still loads,
 * instead of when the page first opens a database. The paths are relative because the package does
 * not export these files: Metro would warn about them at each build.
 */
const compiling = WebAssembly.compileStreaming(
  fetch(require('../../node_modules/expo-sqlite/web/wa-sqlite/wa-sqlite.wasm')),
);
compiling.catch(() => undefined); // SQLite then loads it itself

const { instantiateStreaming } = WebAssembly;
WebAssembly.instantiateStreaming = async (source, imports) => {
  WebAssembly.instantiateStreaming = instantiateStreaming;
  const module = await compiling;
  return { module, instance: await WebAssembly.instantiate(module, imports) };
};

require('../../node_modules/expo-sqlite/web/worker');

/**
 * SQLite's thread. Its program is fetched and compiled while the rest of the thread's code still runs, and not when
 * the page first asks for a database.
 */
const compiling = WebAssembly.compileStreaming(
  fetch(require('expo-sqlite/web/wa-sqlite/wa-sqlite.wasm')),
);
compiling.catch(() => undefined); // SQLite then tries by itself

const { instantiateStreaming } = WebAssembly;
WebAssembly.instantiateStreaming = async (source, imports) => {
  WebAssembly.instantiateStreaming = instantiateStreaming;
  const module = await compiling;
  return { module, instance: await WebAssembly.instantiate(module, imports) };
};

require('expo-sqlite/web/worker');

/**
 * `import()` in the page. Code that several lazy subjects share is in its own file, which loads
 * with the first of them (see metro/page-scripts.js).
 */
const original = require('expo/internal/async-require-module');

const { file, alone } = self.sharedCode ?? {};
const load = (address) => globalThis.__loadBundleAsync(address); // retries a file only if it failed

async function asyncRequire(id, paths, name) {
  const own = paths?.[id];
  if (own && !alone.includes(own)) await Promise.all([load(file), load(own)]);
  try {
    return await original(id, paths, name);
  } catch (error) {
    if (own) throw error;
    await load(file); // the module itself is in the shared file
    return original(id, paths, name);
  }
}

module.exports = file ? Object.assign(asyncRequire, original) : original;

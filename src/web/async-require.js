/**
 * `import()` in the page. What several lazy subjects use lies in a file of its own, which comes with the first of them
 * (see metro/page-scripts.js).
 */
const original = require('expo/internal/async-require-module');

const { file, alone } = self.sharedCode ?? {};
const load = (address) => globalThis.__loadBundleAsync(address); // fetches each file once, unless it failed

async function asyncRequire(id, paths, name) {
  const own = paths?.[id];
  if (own && !alone.includes(own)) await Promise.all([load(file), load(own)]);
  try {
    return await original(id, paths, name);
  } catch (error) {
    if (own) throw error;
    await load(file); // the subject itself is one of the things that others use
    return original(id, paths, name);
  }
}

module.exports = file ? Object.assign(asyncRequire, original) : original;

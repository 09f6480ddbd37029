/** Replaces modules that the page never runs. Throws if one of them is used after all. */
function fail() {
  throw new Error('The page goes without this: see `unused` in metro.config.js');
}

module.exports = new Proxy({}, { get: () => fail });

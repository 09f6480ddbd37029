/** Stands in for what the page never runs, and says so where it is run after all. */
function fail() {
  throw new Error('The page goes without this: see `unused` in metro.config.js');
}

module.exports = new Proxy({}, { get: () => fail });

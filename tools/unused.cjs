// Stands in for packages that the router loads but this app never draws with. The router calls some of their functions
// while it loads.
module.exports = new Proxy({}, { get: () => () => undefined });

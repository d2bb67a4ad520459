const { join } = require('node:path');

const pathOf = (name) => join(__dirname, `${name}.ts`);
/** `later.ts` loads these in this order, and each area after them. */
const steps = ['sign-in', 'startup', 'nearby', 'shared'].map(pathOf);
/** Marks a link to a module that is there already. */
const BROUGHT = '?brought';

/**
 * Wraps the bundler's last step of a web build. There each `import()` makes a piece of its own, and
 * what any two pieces share is loaded with the first page. Here it comes with the last step that
 * both can count on.
 */
module.exports = (serialize) => (entry, before, graph, options) => {
  if (!options.serializerOptions?.splitChunks) return serialize(entry, before, graph, options);
  const modules = graph.dependencies;
  const linksOf = (path) =>
    Array.from(modules.get(path).dependencies, ([key, { absolutePath: to, data }]) => {
      return { key, to, kind: data.data.asyncType };
    });

  // A worker has its own copy of all that it needs.
  const workers = new Set();
  const giveToWorker = (path) => {
    if (workers.has(path) || !modules.has(path)) return;
    workers.add(path);
    linksOf(path).forEach(({ to }) => giveToWorker(to));
  };
  for (const path of modules.keys()) {
    for (const { to, kind } of linksOf(path)) if (kind === 'worker') giveToWorker(to);
  }

  const order = [entry, ...steps];
  /** The pieces that load when a step is there and the next one may not be. */
  const piecesAfter = new Map(order.map((step) => [step, [step]]));
  /** The last step that a piece can count on. */
  const stepOf = new Map(order.map((step) => [step, step]));
  /** The piece that brings a module. */
  const places = new Map();
  const moved = new Set();

  const place = (path, piece) => {
    const known = places.get(path);
    if (known === piece || workers.has(path) || !modules.has(path)) return;
    const common = [stepOf.get(known), stepOf.get(piece)];
    const home = known ? order.find((step) => common.includes(step)) : piece;
    if (home === known) return;
    if (known) moved.add(path);
    places.set(path, home);
    for (const { to, kind } of linksOf(path)) {
      if (!kind) place(to, home);
      else if (kind === 'async' && !stepOf.has(to)) {
        const step = path === pathOf('later') ? steps.at(-1) : stepOf.get(home);
        piecesAfter.get(step).push(to);
      }
    }
  };
  for (const [step, pieces] of piecesAfter) {
    // More are found on the way.
    for (const piece of pieces) {
      if (!stepOf.has(piece)) stepOf.set(piece, step);
      place(piece, piece);
    }
  }

  const link = (from, key, to) =>
    modules.get(from).dependencies.set(key, { absolutePath: to, data: { name: to, data: {} } });
  for (const [path, piece] of places) {
    for (const { key, to, kind } of linksOf(path)) {
      const home = places.get(to);
      const isThere = order.includes(home) && home !== to && (home !== piece || kind);
      // The bundler finds nothing behind a marked link, and so does not bring the module again.
      if (isThere) link(path, key, to + BROUGHT);
    }
    if (moved.has(path)) link(piece, path, path);
  }
  const createModuleId = (path, ...more) =>
    options.createModuleId(path.replace(BROUGHT, ''), ...more);
  return serialize(entry, before, graph, { ...options, createModuleId });
};

const { join } = require('node:path');

const pathOf = (name) => join(__dirname, `${name}.ts`);
/** The chunks that `later.ts` loads one after the other. The areas are loaded after all of them. */
const steps = ['sign-in', 'startup', 'nearby', 'shared'].map(pathOf);
/** Marks imports of modules that an earlier chunk contains. */
const ALREADY_LOADED = '?already-loaded';

/**
 * Wraps the bundler's serializer of web builds. By default, each `import()` creates a chunk, and
 * all modules that two chunks share are part of the first load. This moves such a module to the
 * last step that is loaded before both chunks.
 */
module.exports = (serialize) => (entry, preModules, graph, options) => {
  if (!options.serializerOptions?.splitChunks) {
    return serialize(entry, preModules, graph, options);
  }
  const modules = graph.dependencies;
  /**
   * Returns the imports of a module. `kind` is undefined for static ones, else "async" or "worker".
   */
  const importsOf = (path) =>
    Array.from(modules.get(path).dependencies, ([key, { absolutePath: to, data }]) => {
      return { key, to, kind: data.data.asyncType };
    });

  // Workers cannot use the page's modules, so the bundler gives each of them copies. Leave those
  // alone.
  const workerModules = new Set();
  const addWorkerModules = (path) => {
    if (workerModules.has(path) || !modules.has(path)) return;
    workerModules.add(path);
    importsOf(path).forEach(({ to }) => addWorkerModules(to));
  };
  for (const path of modules.keys()) {
    for (const { to, kind } of importsOf(path)) if (kind === 'worker') addWorkerModules(to);
  }

  const loadOrder = [entry, ...steps];
  /** For each step, the chunks that can load as soon as that step is loaded. */
  const chunksByStep = new Map(loadOrder.map((step) => [step, [step]]));
  /** For each chunk, the last step that is certainly loaded before it. */
  const stepByChunk = new Map(loadOrder.map((step) => [step, step]));
  /** For each module, the chunk that contains it. */
  const chunkByModule = new Map();
  const movedModules = new Set();

  /**
   * Assigns a module and its static imports to a chunk. If another chunk needs the module, too,
   * assigns it to the last step that is loaded before both.
   */
  const assign = (path, chunk) => {
    const current = chunkByModule.get(path);
    if (current === chunk || workerModules.has(path) || !modules.has(path)) return;
    const candidates = [stepByChunk.get(current), stepByChunk.get(chunk)];
    const target = current ? loadOrder.find((step) => candidates.includes(step)) : chunk;
    if (target === current) return;
    if (current) movedModules.add(path);
    chunkByModule.set(path, target);
    for (const { to, kind } of importsOf(path)) {
      if (!kind) assign(to, target);
      else if (kind === 'async' && !stepByChunk.has(to)) {
        const step = path === pathOf('later') ? steps.at(-1) : stepByChunk.get(target);
        chunksByStep.get(step).push(to);
      }
    }
  };
  for (const [step, chunks] of chunksByStep) {
    // `assign` can add chunks to this list while the loop runs.
    for (const chunk of chunks) {
      if (!stepByChunk.has(chunk)) stepByChunk.set(chunk, step);
      assign(chunk, chunk);
    }
  }

  const setImport = (from, key, to) =>
    modules.get(from).dependencies.set(key, { absolutePath: to, data: { name: to, data: {} } });
  for (const [path, chunk] of chunkByModule) {
    for (const { key, to, kind } of importsOf(path)) {
      const target = chunkByModule.get(to);
      const isInEarlierStep =
        loadOrder.includes(target) && target !== to && (target !== chunk || kind);
      // The bundler does not find a module with this path, so it does not add the module again.
      if (isInEarlierStep) setImport(path, key, to + ALREADY_LOADED);
    }
    // Import moved modules from their new chunk, so that the bundler adds them there.
    if (movedModules.has(path)) setImport(chunk, path, path);
  }
  const createModuleId = (path, ...rest) =>
    options.createModuleId(path.replace(ALREADY_LOADED, ''), ...rest);
  return serialize(entry, preModules, graph, { ...options, createModuleId });
};

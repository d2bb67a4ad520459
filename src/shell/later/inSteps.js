/** Returns the path of a module in this folder. Throws if the module has been renamed. */
const pathOf = (name) => require.resolve(`./${name}.ts`);
/** This module loads the chunks of all areas. */
const lazyComponents = pathOf('lazyComponents');
/** The chunks that `lazyComponents.ts` loads first, in this order. The areas follow. */
const steps = ['sign-in', 'startup', 'preloaded', 'shared'].map(pathOf);
/** Suffix for the paths of modules that an earlier chunk already contains. */
const ALREADY_LOADED = '?already-loaded';

/**
 * Wraps the bundler's serializer to improve code splitting in web builds. By default, modules that
 * two chunks share become part of the first load. This wrapper moves each shared module to the last
 * step that is loaded before both chunks.
 */
module.exports = (serialize) => (entry, preModules, graph, options) => {
  if (!options.serializerOptions?.splitChunks) {
    return serialize(entry, preModules, graph, options);
  }
  const modules = graph.dependencies;
  /**
   * Returns the imports of a module. `kind` is undefined for static imports, "async" for
   * `import()`, and "worker" for workers.
   */
  const importsOf = (path) =>
    Array.from(modules.get(path).dependencies, ([key, { absolutePath: to, data }]) => {
      return { key, to, kind: data.data.asyncType };
    });

  // Skip modules of web workers: workers cannot use the page's modules, so the bundler gives each
  // worker its own copies.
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
  /** Maps each step to the chunks that can be loaded as soon as the step is loaded. */
  const chunksByStep = new Map(loadOrder.map((step) => [step, [step]]));
  /** Maps each chunk to the last step that is always loaded before the chunk. */
  const stepByChunk = new Map(loadOrder.map((step) => [step, step]));
  /** Maps each module to the chunk that contains the module. */
  const chunkByModule = new Map();
  const movedModules = new Set();

  /**
   * Assigns a module and its static imports to a chunk. If another chunk already contains the
   * module, moves the module to the last step that is loaded before both chunks.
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
        const step = path === lazyComponents ? steps.at(-1) : stepByChunk.get(target);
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
      // The changed path matches no module, so the bundler does not add the module a second time.
      if (isInEarlierStep) setImport(path, key, to + ALREADY_LOADED);
    }
    // Add an import to the new chunk of a moved module, so that the bundler includes the module
    // there.
    if (movedModules.has(path)) setImport(chunk, path, path);
  }
  const createModuleId = (path, ...rest) =>
    options.createModuleId(path.replace(ALREADY_LOADED, ''), ...rest);
  return serialize(entry, preModules, graph, { ...options, createModuleId });
};

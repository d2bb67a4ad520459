import { join } from 'node:path';

const inSteps = require('./inSteps');

const nameOf = (path: string) => path.replace(`${__dirname}/`, '').replace('.ts', '');
const pathOf = (name: string) => join(__dirname, `${name}.ts`);

interface Link {
  absolutePath: string;
  data: { data: { asyncType?: string } };
}

/**
 * Runs `inSteps` on a graph of modules, and returns the modules of each chunk. `imports` lists the
 * imports of each module: "~a" is a dynamic import of `a`, and "!a" starts `a` as a worker.
 */
function build(imports: Record<string, string>): Record<string, string> {
  const link = (text: string): [string, Link] => {
    const [, importKind, name] = /^(\W?)(.+)$/.exec(text)!;
    const asyncType = { '~': 'async', '!': 'worker' }[importKind!];
    return [text, { absolutePath: pathOf(name!), data: { data: { asyncType } } }];
  };
  const dependencies = new Map(
    Object.entries(imports).map(([name, texts]) => [
      pathOf(name),
      { dependencies: new Map(texts.split(' ').filter(Boolean).map(link)) },
    ]),
  );
  const graph = { dependencies };
  inSteps(() => {})(pathOf('entry'), [], graph, { serializerOptions: { splitChunks: true } });

  const chunks = new Map<string, Set<string>>();
  const addChunk = (root: string) => {
    if (chunks.has(root)) return;
    const chunk = new Set<string>();
    chunks.set(root, chunk);
    const addModule = (path: string) => {
      const found = dependencies.get(path);
      if (!found || chunk.has(path)) return;
      chunk.add(path);
      for (const { absolutePath, data } of found.dependencies.values()) {
        if (data.data.asyncType) addChunk(absolutePath);
        else addModule(absolutePath);
      }
    };
    addModule(root);
  };
  addChunk(pathOf('entry'));
  return Object.fromEntries(
    Array.from(chunks, ([root, chunk]) => [
      nameOf(root),
      [...chunk]
        .filter((path) => path !== root)
        .map(nameOf)
        .sort()
        .join(' '),
    ]),
  );
}

test('a module that several chunks share moves to the last step that loads before all of them', () => {
  const chunks = build({
    entry: 'lazyComponents ~english react',
    lazyComponents: '~sign-in ~startup ~preloaded ~shared ~moments ~calls',
    'sign-in': 'form tokens react',
    startup: 'session tokens react',
    preloaded: 'chat session',
    shared: '',
    form: '',
    tokens: '',
    session: '',
    chat: '~animation',
    // Some modules are shared: `moments` and `calls` both import `player`, for example. The "~"
    // marks a dynamic import, which begins a new chunk.
    moments: 'feed player react session',
    calls: 'player curves ~animation',
    animation: 'curves',
    // Both `english` and `feed` import `plurals`. Only `entry` always loads before both, so
    // `inSteps` must move `plurals` into the chunk of `entry`.
    english: 'plurals',
    feed: 'plurals',
    react: '',
    player: 'sound',
    sound: '',
    curves: '',
    plurals: '',
  });
  expect(chunks).toEqual({
    entry: 'lazyComponents plurals react',
    english: '',
    'sign-in': 'form tokens',
    startup: 'session',
    preloaded: 'chat curves',
    animation: '',
    shared: 'player sound',
    moments: 'feed',
    calls: '',
  });
});

test('a worker keeps its own copies of shared modules', () => {
  const chunks = build({
    entry: 'later',
    later: '~startup ~preloaded ~shared',
    startup: '!database sql',
    preloaded: '',
    shared: '',
    database: 'sql',
    sql: '',
  });
  expect(chunks).toMatchObject({ database: 'sql', startup: 'sql' });
});

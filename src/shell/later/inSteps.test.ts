import { join } from 'node:path';

const inSteps = require('./inSteps');

const nameOf = (path: string) => path.replace(`${__dirname}/`, '').replace('.ts', '');
const pathOf = (name: string) => join(__dirname, `${name}.ts`);

interface Link {
  absolutePath: string;
  data: { data: { asyncType?: string } };
}

/** Which modules each piece brings, as the bundler gathers them: by links that are no `import()`. */
function build(imports: Record<string, string>): Record<string, string> {
  const link = (text: string): [string, Link] => {
    const [, mark, name] = /^(\W?)(.+)$/.exec(text)!;
    const asyncType = { '~': 'async', '!': 'worker' }[mark!];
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

  const pieces = new Map<string, Set<string>>();
  const gather = (root: string) => {
    if (pieces.has(root)) return;
    const piece = new Set<string>();
    pieces.set(root, piece);
    const follow = (path: string) => {
      const found = dependencies.get(path);
      if (!found || piece.has(path)) return;
      piece.add(path);
      for (const { absolutePath, data } of found.dependencies.values()) {
        if (data.data.asyncType) gather(absolutePath);
        else follow(absolutePath);
      }
    };
    follow(root);
  };
  gather(pathOf('entry'));
  return Object.fromEntries(
    Array.from(pieces, ([root, piece]) => [
      nameOf(root),
      [...piece]
        .filter((path) => path !== root)
        .map(nameOf)
        .sort()
        .join(' '),
    ]),
  );
}

test('what pieces share comes with the last step that all of them can count on', () => {
  const pieces = build({
    entry: 'later ~english react',
    later: '~sign-in ~startup ~nearby ~shared ~moments ~calls',
    'sign-in': 'form tokens react',
    startup: 'session tokens react',
    nearby: 'chat session',
    shared: '',
    form: '',
    tokens: '',
    session: '',
    chat: '~animation',
    // Two areas, and a piece that a screen nearby loads by itself.
    moments: 'feed player react session',
    calls: 'player curves ~animation',
    animation: 'curves',
    // The first page loads this one without waiting for any step.
    english: 'plurals',
    feed: 'plurals',
    react: '',
    player: 'sound',
    sound: '',
    curves: '',
    plurals: '',
  });
  expect(pieces).toEqual({
    entry: 'later plurals react',
    english: '',
    'sign-in': 'form tokens',
    startup: 'session',
    nearby: 'chat curves',
    animation: '',
    shared: 'player sound',
    moments: 'feed',
    calls: '',
  });
});

test('a worker has its own copy of what it needs', () => {
  const pieces = build({
    entry: 'later',
    later: '~startup ~nearby ~shared',
    startup: '!database sql',
    nearby: '',
    shared: '',
    database: 'sql',
    sql: '',
  });
  expect(pieces).toMatchObject({ database: 'sql', startup: 'sql' });
});

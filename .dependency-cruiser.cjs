/**
 * The rooms of the app and their floors, from the ground up. A room imports only from floors
 * below its own, and never in a circle.
 */
const floors = [
  ['platform'],
  ['core'],
  ['store', 'ui'],
  ['roles'],
  ['ai'],
  ['session'],
  [
    'chat',
    'account',
    'role-editor',
    'moments',
    'community',
    'discover-role',
    'gift-shop',
    'economy',
    'call',
    'devtools',
  ],
  ['shell'],
  ['app'],
];
const features = floors[6];
const inRooms = (rooms) => `^src/(${rooms.join('|')})/`;

const upwards = floors.map((rooms, floor) => ({
  name: `${rooms[0]}-imports-upwards`,
  severity: 'error',
  from: { path: inRooms(rooms) },
  to: {
    path: inRooms(
      floors
        .slice(floor + 1)
        .flat()
        .concat('none'),
    ),
  },
}));

/**
 * The folders of the larger rooms, from the ground up. A folder imports only from those below it;
 * folders of one line are strangers to each other, and what lies in no line is free.
 */
const folders = {
  ai: [
    ['jobs', 'memories', 'recall', 'pending'],
    ['prompt'],
    ['reply', 'stickers'],
    ['red-packets'],
    ['pipeline'],
    ['proactive'],
  ],
  chat: [
    ['easter-eggs', 'model-choice', 'summary', 'translation'],
    ['message', 'session'],
    ['composer', 'memories', 'memory-enhance', 'style'],
    ['screen', 'settings', 'voice'],
    ['group'],
    ['official', 'search', 'favorites'],
  ],
};
const withinRooms = Object.entries(folders).flatMap(([room, lines]) =>
  lines.flatMap((line, floor) =>
    line.map((folder) => ({
      name: `${room}-${folder}-stays-on-its-floor`,
      severity: 'error',
      from: { path: `^src/${room}/${folder}/` },
      to: {
        path: `^src/${room}/(${lines.slice(floor).flat().join('|')})/`,
        pathNot: `^src/${room}/${folder}/`,
      },
    })),
  ),
);

module.exports = {
  forbidden: [
    ...upwards,
    ...withinRooms,
    { name: 'no-circles', severity: 'error', from: {}, to: { circular: true } },
    {
      name: 'store-and-ui-are-strangers',
      severity: 'error',
      from: { path: '^src/(store|ui)/' },
      to: { path: '^src/(store|ui)/', pathNot: '^src/$1/' },
    },
    {
      name: 'features-meet-at-their-door',
      comment: "A feature uses another one's shared pieces through its index only.",
      severity: 'error',
      from: { path: `^src/(${features.join('|')})/` },
      to: { path: inRooms(features), pathNot: ['^src/$1/', '^src/[^/]+/index\\.tsx?$'] },
    },
    {
      name: 'routes-name-their-screen',
      comment:
        'What a route imports is part of the first load, so it asks the shell for its screen.',
      severity: 'error',
      // Browsers do not load the answer to links.
      from: { path: '^src/app/', pathNot: '^src/app/\\+native-intent' },
      to: { path: '^src/', pathNot: ['^src/shell/index\\.ts$', '^src/ui/theme/global\\.css$'] },
    },
    {
      name: 'model-imports-nothing',
      severity: 'error',
      from: { path: '^src/model/', pathNot: '\\.test\\.ts$' },
      to: { pathNot: ['^src/model/', 'node_modules/zod'] },
    },
    {
      name: 'backend-borrows-types-only',
      severity: 'error',
      from: { path: '^backend/', pathNot: '\\.test\\.ts$' },
      to: { path: '^src/', pathNot: '^src/model/', dependencyTypesNot: ['type-only'] },
    },
  ],
  options: {
    tsPreCompilationDeps: true,
    tsConfig: { fileName: 'tsconfig.json' },
    doNotFollow: { path: 'node_modules' },
    exclude: { path: '(\\.test\\.tsx?$|^src/locales/.*\\.json$)' },
    enhancedResolveOptions: {
      extensions: [
        '.ts',
        '.tsx',
        '.web.ts',
        '.web.tsx',
        '.native.ts',
        '.native.tsx',
        '.js',
        '.json',
      ],
    },
  },
};

/**
 * The folders of `src/` in layers, lowest first. A folder imports only from lower layers, and
 * circular imports are forbidden.
 */
const layers = [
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
const features = layers[6];
const inFolders = (folders) => `^src/(${folders.join('|')})/`;

const upwardImports = layers.map((folders, layer) => ({
  name: `${folders[0]}-imports-only-lower-layers`,
  severity: 'error',
  from: { path: inFolders(folders) },
  to: {
    path: inFolders(
      layers
        .slice(layer + 1)
        .flat()
        .concat('none'),
    ),
  },
}));

/**
 * The subfolders of large folders in layers, lowest first. A subfolder imports only from lower
 * layers, not from its own. Subfolders that are not listed may import from all others.
 */
const subfolderLayers = {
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
const subfolderImports = Object.entries(subfolderLayers).flatMap(([folder, ownLayers]) =>
  ownLayers.flatMap((subfolders, layer) =>
    subfolders.map((subfolder) => ({
      name: `${folder}-${subfolder}-imports-only-lower-layers`,
      severity: 'error',
      from: { path: `^src/${folder}/${subfolder}/` },
      to: {
        path: `^src/${folder}/(${ownLayers.slice(layer).flat().join('|')})/`,
        pathNot: `^src/${folder}/${subfolder}/`,
      },
    })),
  ),
);

module.exports = {
  forbidden: [
    ...upwardImports,
    ...subfolderImports,
    { name: 'no-circular-imports', severity: 'error', from: {}, to: { circular: true } },
    {
      name: 'store-and-ui-are-independent',
      severity: 'error',
      from: { path: '^src/(store|ui)/' },
      to: { path: '^src/(store|ui)/', pathNot: '^src/$1/' },
    },
    {
      name: 'features-import-only-the-index-of-others',
      comment: 'A feature may only import the `index.ts` of another feature.',
      severity: 'error',
      from: { path: `^src/(${features.join('|')})/` },
      to: { path: inFolders(features), pathNot: ['^src/$1/', '^src/[^/]+/index\\.tsx?$'] },
    },
    {
      name: 'routes-import-only-the-shell',
      comment:
        'The imports of a route are part of the first load. Use `createLazyScreen` from `@/shell`, which loads the screen later.',
      severity: 'error',
      // Except `+native-intent`, which handles deep links on phones and is never loaded by
      // browsers.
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
      name: 'backend-imports-only-types-of-the-app',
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

const path = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { withNativeWind } = require('nativewind/metro');
const inSteps = require('./src/shell/later/inSteps');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm', 'lottie');

/** What libraries bring and nothing here uses: who asks for it, and under which name. */
const UNUSED = [
  // Error texts in every language.
  [/[\\/]zod[\\/]/, /^\.\.\/locales\/index\.js$/],
  // The system's own toolbars and tab icons, with a whole icon font.
  [/[\\/]expo-router[\\/]/, /^(@expo\/ui|expo-symbols)\b/],
  // Films of what users do.
  [/[\\/]@sentry[\\/]/, /^@sentry-internal\/replay/],
];

const drawing = path.join(__dirname, 'src', 'platform', 'drawing');
/** What libraries get from the app itself: who asks, for what, what is there, and whether on phones too. */
const OWN = [
  [/./, /^react-native-css-interop\/jsx-runtime$/, 'jsxRuntime.ts'],
  [/./, /^@babel\/runtime\/helpers\/objectSpread2$/, 'spread.js'],
  [/[\\/]flash-list[\\/]/, /\/measureLayout$/, 'measureLayout.ts'],
  [/[\\/]flash-list[\\/]/, /\/RecyclerViewManager$/, 'RecyclerViewManager.ts', true],
  [/[\\/]flash-list[\\/]/, /\/useUnmountAwareCallbacks$/, 'useUnmountAwareCallbacks.ts', true],
];

const { resolveRequest } = config.resolver;
config.resolver.resolveRequest = (context, name, platform) => {
  const asker = context.originModulePath;
  if (UNUSED.some(([askers, unused]) => unused.test(name) && askers.test(asker))) {
    return { type: 'empty' };
  }
  const own = OWN.find(
    ([askers, wanted, , onPhones]) =>
      (onPhones || platform === 'web') && wanted.test(name) && askers.test(asker),
  );
  if (own && !asker.startsWith(drawing)) {
    return { type: 'sourceFile', filePath: path.join(drawing, own[2]) };
  }
  return (resolveRequest ?? context.resolveRequest)(context, name, platform);
};

// On a phone, too, a library runs only what is used of it, when it is first used. The app's own
// modules run as they are imported: some of them sign up for what happens later.
const isOwn = new Proxy({}, { has: (_, path) => !/[\\/]node_modules[\\/]/.test(path) });
config.transformer.getTransformOptions = async (_entries, { platform }) => {
  if (platform !== 'web' && !process.env.EXPO_PUBLIC_API_URL) {
    throw new Error(
      'A phone has no page that could tell it where its server is: set EXPO_PUBLIC_API_URL, or use "npm run android" or "npm run ios".',
    );
  }
  return {
    transform: {
      experimentalImportSupport: true,
      inlineRequires: platform !== 'web' && { blockList: isOwn },
    },
  };
};

// Settings are written into the code, so that code which was built with others is another.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify(settings.sort());

// A class of the spacing scale measures the same on a phone as in the browser.
module.exports = withNativeWind(config, {
  input: './src/ui/theme/global.css',
  inlineRem: 16,
  // tsconfig.json names its types, so that they are the same before the first build.
  disableTypeScriptGeneration: true,
});
module.exports.serializer.customSerializer = inSteps(module.exports.serializer.customSerializer);

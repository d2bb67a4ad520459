const path = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');
const { withNativeWind } = require('nativewind/metro');
const inSteps = require('./src/shell/later/inSteps');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm', 'lottie');

/** Parts of libraries that the app does not use: the importing library, and the imported module. */
const UNUSED_MODULES = [
  // Translated error messages.
  [/[\\/]zod[\\/]/, /^\.\.\/locales\/index\.js$/],
  // Native toolbars and tab icons, which include an icon font.
  [/[\\/]expo-router[\\/]/, /^(@expo\/ui|expo-symbols)\b/],
  // Recordings of user sessions.
  [/[\\/]@sentry[\\/]/, /^@sentry-internal\/replay/],
];

const libraryOverrides = path.join(__dirname, 'src', 'platform', 'library-overrides');
/**
 * Modules of libraries that the app replaces: the importing library, the imported module, the
 * replacement, and whether phones use it too.
 */
const OVERRIDES = [
  [/./, /^react-native-css-interop\/jsx-runtime$/, 'jsxRuntime.ts'],
  [/./, /^@babel\/runtime\/helpers\/objectSpread2$/, 'objectSpread2.js'],
  [/[\\/]flash-list[\\/]/, /\/measureLayout$/, 'measureLayout.ts'],
  [/[\\/]flash-list[\\/]/, /\/RecyclerViewManager$/, 'RecyclerViewManager.ts', true],
  [/[\\/]flash-list[\\/]/, /\/useUnmountAwareCallbacks$/, 'useUnmountAwareCallbacks.ts', true],
];

const { resolveRequest } = config.resolver;
config.resolver.resolveRequest = (context, name, platform) => {
  const importer = context.originModulePath;
  if (UNUSED_MODULES.some(([library, unused]) => unused.test(name) && library.test(importer))) {
    return { type: 'empty' };
  }
  const override = OVERRIDES.find(
    ([library, replaced, , isForPhones]) =>
      (isForPhones || platform === 'web') && replaced.test(name) && library.test(importer),
  );
  if (override && !importer.startsWith(libraryOverrides)) {
    return { type: 'sourceFile', filePath: path.join(libraryOverrides, override[2]) };
  }
  return (resolveRequest ?? context.resolveRequest)(context, name, platform);
};

// On phones, load modules of libraries when they are first used, which speeds up the start. The
// app's own modules load immediately, because some of them register event listeners.
const ownModules = new Proxy({}, { has: (_, path) => !/[\\/]node_modules[\\/]/.test(path) });
config.transformer.getTransformOptions = async (_entries, { platform }) => {
  if (platform !== 'web' && !process.env.EXPO_PUBLIC_API_URL) {
    throw new Error(
      'A phone build needs the address of the server. Set EXPO_PUBLIC_API_URL, or use "npm run android" or "npm run ios".',
    );
  }
  return {
    transform: {
      experimentalImportSupport: true,
      inlineRequires: platform !== 'web' && { blockList: ownModules },
    },
  };
};

// These settings are compiled into the code, so the cache is only valid for the same settings.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify(settings.sort());

// `inlineRem` gives spacing classes the same size on phones as in browsers.
module.exports = withNativeWind(config, {
  input: './src/ui/theme/global.css',
  inlineRem: 16,
  // `tsconfig.json` already includes these types, so the type check works before the first build.
  disableTypeScriptGeneration: true,
});
module.exports.serializer.customSerializer = inSteps(module.exports.serializer.customSerializer);

const { getDefaultConfig } = require('expo/metro-config');
const { withNativeWind } = require('nativewind/metro');
const inSteps = require('./src/shell/later/inSteps');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm', 'lottie');

// The schema library brings its error texts in every language; nobody reads them here.
const { resolveRequest } = config.resolver;
config.resolver.resolveRequest = (context, name, platform) =>
  name === '../locales/index.js' && /[\\/]zod[\\/]/.test(context.originModulePath)
    ? { type: 'empty' }
    : (resolveRequest ?? context.resolveRequest)(context, name, platform);

// Settings are written into the code, so that code which was built with others is another.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify(settings.sort());

// A class of the spacing scale measures the same on a phone as in the browser.
module.exports = withNativeWind(config, { input: './src/ui/theme/global.css', inlineRem: 16 });
module.exports.serializer.customSerializer = inSteps(module.exports.serializer.customSerializer);

const { getDefaultConfig } = require('expo/metro-config');
const { withNativeWind } = require('nativewind/metro');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm', 'lottie');

// A class of the spacing scale measures the same on a phone as in the browser.
module.exports = withNativeWind(config, { input: './src/ui/theme/global.css', inlineRem: 16 });

const { getDefaultConfig } = require('expo/metro-config');
const { withNativeWind } = require('nativewind/metro');

const config = getDefaultConfig(__dirname);
config.resolver.assetExts.push('wasm', 'lottie');

module.exports = withNativeWind(config, { input: './src/ui/theme/global.css' });

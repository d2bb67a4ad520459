const path = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

// Builds the app's project with the routes in this folder instead of the app's own.
const config = getDefaultConfig(path.resolve(__dirname, '../..'));
config.resolver.assetExts.push('wasm', 'lottie');
config.resolver.resolveRequest = (context, name, platform) =>
  name === 'expo-router/_ctx'
    ? { type: 'sourceFile', filePath: path.join(__dirname, 'routes.ts') }
    : context.resolveRequest(context, name, platform);

module.exports = config;

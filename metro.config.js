const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// Build settings are written into the transformed files, and Metro's cache would keep those of an earlier build.
const buildSettings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion += JSON.stringify(buildSettings.sort());

// The workbench and the tests draw the chat kit's recycling list. The app doesn't, so to it the package is absent.
config.resolver.blockList = [
  config.resolver.blockList ?? [],
  /node_modules[\\/]@shopify[\\/]flash-list[\\/]/,
].flat();

module.exports = config;

const {getDefaultConfig} = require('expo/metro-config')
// Only names with Expo's prefix reach the app's code.
process.env.EXPO_PUBLIC_PRODUCT_ENVIRONMENT ??= process.env.PRODUCT_ENVIRONMENT ?? ''
const config = getDefaultConfig(__dirname)
config.resolver.assetExts.push('wasm') // the browser's SQLite
// A module runs when it is first used, so a screen costs nothing before it is opened.
config.transformer.getTransformOptions = async () => ({transform: {inlineRequires: true}})
config.transformer.minifierConfig.keep_classnames = true // for messages that name a store
module.exports = config

import {transformAsync} from '@babel/core'
import {defineConfig, type Plugin} from 'vitest/config'

// Phones stand where the factory is. With another day than the server's, lists of today would miss what was just entered.
process.env.TZ = 'Asia/Shanghai'

const phonePackages = [/react-native|react-navigation|reanimated|expo/]
const mainFields = ['browser', 'module', 'main']
const animationHook = /\buse(AnimatedStyle|AnimatedProps|AnimatedReaction|AnimatedScrollHandler|DerivedValue|Handler)\(/

/** These hooks need a Babel plugin, which Expo's preset brings along in the app. Only the files that use them: it is slow. */
const worklets: Plugin = {
  name: 'worklets',
  enforce: 'post',
  async transform(code, id) {
    if (!animationHook.test(code)) return
    const options = {filename: id, babelrc: false, configFile: false, compact: false}
    const result = await transformAsync(code, {...options, plugins: ['react-native-worklets/plugin']})
    return result?.code ?? undefined
  },
}

export default defineConfig({
  logLevel: 'error', // some packages name source maps that they do not contain
  plugins: [worklets],
  define: {__DEV__: true, 'process.env.EXPO_OS': '"web"'},
  resolve: {
    tsconfigPaths: true,
    // What Metro does for the browser by itself.
    alias: [
      {find: /^react-native$/, replacement: 'react-native-web'},
      {
        find: '@react-native/assets-registry/registry',
        replacement: 'react-native-web/dist/modules/AssetRegistry/index.js',
      },
      // A played page has all parts from the start, as a phone does.
      {
        find: /^@\/component\/basics\/gestures$/,
        replacement: `${import.meta.dirname}/src/component/basics/gestures/index.native.ts`,
      },
      // The rest of expo looks for its development server.
      {find: /^expo$/, replacement: 'expo-modules-core'},
    ],
    mainFields,
    extensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.js', '.json'],
  },
  // The same for tests that run without a page.
  environments: {ssr: {resolve: {mainFields, noExternal: phonePackages}}},
  test: {
    server: {deps: {inline: phonePackages}},
    include: ['tests/**/*.test.{ts,tsx}'],
    setupFiles: ['tests/setup.ts'],
    testTimeout: 400_000, // a busy machine takes many times as long as an idle one
    hookTimeout: 300_000,
    expect: {poll: {timeout: 30_000}},
    pool: 'vmForks',
    execArgv: ['--no-deprecation'],
  },
})

import { createRequire } from 'node:module';
import type { Plugin } from 'vite';

const require = createRequire(import.meta.url);
const extensions = ['.web.tsx', '.web.ts', '.web.mjs', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.json'];
const mayHoldWorklets = /react-native-(reanimated|worklets|gesture-handler)|['"]worklet['"]/;
// Told "test", the animation packages and the toolkit switch to stand-ins and skip declared animations.
const NOT_A_TEST = { 'process.env.NODE_ENV': '"development"' };

const RECYCLING_LIST = '@shopify/flash-list';

/** What Vite needs for a browser: the toolkit's browser form, `.web` twins, worklets, a guarded `require`. */
export function reactNativeWeb(): Plugin {
  return {
    name: 'react-native-web',
    enforce: 'pre',
    config: (_, { mode }) => ({
      define: {
        __DEV__: String(mode !== 'production'),
        global: 'globalThis',
        'process.env.EXPO_OS': '"web"',
      },
      resolve: {
        alias: [{ find: /^react-native$/, replacement: 'react-native-web' }],
        extensions,
        mainFields: ['browser', 'module', 'main'],
      },
      optimizeDeps: {
        include: [RECYCLING_LIST],
        rolldownOptions: {
          resolve: { extensions },
          shimMissingExports: true,
          transform: { define: NOT_A_TEST },
        },
      },
    }),
    async transform(code, id) {
      const [file = id] = id.split('?');
      if (file.endsWith('/platform/recyclingList.ts')) {
        const imported = code.replace(`require('${RECYCLING_LIST}')`, 'required');
        return { code: `${imported}\nimport * as required from '${RECYCLING_LIST}';`, map: null };
      }
      if (!/\.tsx?$/.test(file) || file.includes('/node_modules/') || !mayHoldWorklets.test(code))
        return null;
      const { code: transformed, map } = await require('@babel/core').transformAsync(code, {
        filename: file,
        babelrc: false,
        configFile: false,
        sourceMaps: true,
        parserOpts: { plugins: file.endsWith('x') ? ['typescript', 'jsx'] : ['typescript'] },
        // A browser runs worklets as plain functions. Their texts are for a phone's second thread.
        plugins: [[require.resolve('react-native-worklets/plugin'), { omitNativeOnlyData: true }]],
      });
      return { code: transformed, map };
    },
  };
}

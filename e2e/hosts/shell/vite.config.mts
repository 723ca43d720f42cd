import { defineConfig } from 'vite';
import { reactNativeWeb } from '../../../testing/reactNativeWeb.mjs';

export default defineConfig({
  base: '/hosts/',
  build: {
    minify: false,
    reportCompressedSize: false,
    // The kits fill their registries as they load, which chunks would put out of order.
    rolldownOptions: { shimMissingExports: true, output: { strictExecutionOrder: true } },
  },
  plugins: [reactNativeWeb()],
});

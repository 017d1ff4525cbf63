import { defineConfig, type Plugin } from 'vite';

/**
 * Whoever was signed in on this phone probably still is: what stands behind the sign-in is then fetched together with
 * the landing screen, not after it.
 */
const fetchAhead: Plugin = {
  name: 'fetch-ahead',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {}, path }) {
      const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
      const inside = chunks.find(({ facadeModuleId }) => facadeModuleId?.endsWith('/src/shell/inside.ts'));
      if (!inside || path !== '/index.html') return [];
      const missing = [inside.fileName, ...inside.imports].filter((file) => !html.includes(file));
      const files = JSON.stringify(missing.map((file) => `/${file}`));
      const children = `if (localStorage.getItem('brivola.slots')) for (const href of ${files})
        document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }));`;
      // At the top: a script behind the styles would wait for them.
      return [{ tag: 'script', children, injectTo: 'head-prepend' }];
    },
  },
};

export default defineConfig({
  plugins: [fetchAhead],
  build: {
    target: 'es2023',
    outDir: 'dist',
    rollupOptions: { input: { app: 'index.html', gallery: 'gallery.html' } },
  },
});

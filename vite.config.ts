import { defineConfig } from 'vite';

export default defineConfig({
  build: {
    target: 'es2023',
    outDir: 'dist',
    rollupOptions: { input: { app: 'index.html', gallery: 'gallery.html' } },
  },
});

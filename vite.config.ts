import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { paintedPictures } from './tools/art/painted-pictures.ts';

export default defineConfig({
  plugins: [paintedPictures(), react()],
  cacheDir: '.cache/vite',
  build: { target: 'es2022', chunkSizeWarningLimit: 2000 },
  worker: { format: 'es' },
  server: { host: '127.0.0.1' },
});

/*
 * Sets up the Vite build and the local dev server, with the project's own plugins around the React
 * one.
 */
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { paintedPictures } from './tools/art/painted-pictures.ts';
import { patientImports } from './tools/release/patient-imports.ts';
import { CORE_SCRIPT_NAME, release } from './tools/release/release-plugin.ts';

/**
 * Passed to both build and worker below, because Vite bundles workers separately and does not
 * apply the main build's options to them.
 */
const rolldownOptions = {
  output: { entryFileNames: CORE_SCRIPT_NAME, chunkFileNames: CORE_SCRIPT_NAME },
  checks: { pluginTimings: false },
};

export default defineConfig({
  plugins: [paintedPictures(), react(), patientImports(), release()],
  cacheDir: '.cache/vite',
  build: {
    target: 'es2022',
    chunkSizeWarningLimit: 2000,
    license: { fileName: 'licenses/scripts.md' },
    rolldownOptions,
  },
  worker: { format: 'es', rolldownOptions },
  server: { host: '127.0.0.1' },
});

import type { Plugin } from 'vite';

/** The bundler wraps every dynamic import in a function of this module, which receives the files it needs. */
const BUNDLERS_HELPER = '\0vite/preload-helper.js';

/** Makes every dynamic import of the built game go through `loadCode`. */
export function patientImports(): Plugin {
  let bundle: object = {};
  return {
    name: 'patient-imports',
    apply: 'build',
    // Style sheets have been separated from the scripts by then.
    enforce: 'post',
    config: () => ({
      build: {
        modulePreload: {
          // The bundler leaves out the list if a part has only one file.
          resolveDependencies: (file, others) => (others.length === 0 && file in bundle ? [file] : others),
        },
      },
    }),
    load(id) {
      if (id === BUNDLERS_HELPER) return "export { loadCode as __vitePreload } from '#ui/layers/load-code';";
    },
    generateBundle(_, files) {
      bundle = files;
    },
  };
}

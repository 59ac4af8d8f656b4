import { isSoftwareDriver } from '#client/render/software-driver';

/* Checks the graphics driver for `picture-quality`. */

const context = new OffscreenCanvas(1, 1).getContext('webgl2');
postMessage(context ? isSoftwareDriver(context) : undefined);

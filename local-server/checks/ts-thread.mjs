// A thread can read a TypeScript file only after the loader is registered in it.
import { workerData } from 'node:worker_threads';
import { register } from 'tsx/esm/api';

register();
await import(workerData);

import { getQuickJS } from 'quickjs-emscripten';
import { launchBrowser } from '../scene/launch-browser';
import { plays } from './simulation-script';

/** A script engine in which the simulation can run. */
export interface ScriptEngine {
  name: string;
  play<Name extends keyof typeof plays>(
    name: Name,
    ...args: Parameters<(typeof plays)[Name]>
  ): Promise<string[]>;
  close(): Promise<void>;
}

/** This process, running the sources. */
export const nodeEngine: ScriptEngine = {
  name: 'Node.js',
  async play(name, ...args) {
    return (plays[name] as (...args: unknown[]) => string[])(...args);
  },
  async close() {},
};

/**
 * An interpreter that provides only the language: no page and no timers, and no compiler that might round
 * differently.
 */
export async function openEmbeddedEngine(script: string): Promise<ScriptEngine> {
  const context = (await getQuickJS()).newContext();
  const evaluate = (code: string) => {
    const handle = context.unwrapResult(context.evalCode(code));
    const value = context.dump(handle);
    handle.dispose();
    return value;
  };
  evaluate(`${script};0`);
  return {
    name: 'embedded engine',
    play: async (name, ...args) => evaluate(`${name}(...${JSON.stringify(args)})`),
    close: async () => context.dispose(),
  };
}

/** A web worker of a browser, like the one that runs local matches. */
export async function openBrowserWorker(script: string): Promise<ScriptEngine> {
  const browser = await launchBrowser();
  const page = await browser.newPage();
  const answer = 'onmessage = ({ data: [name, args] }) => postMessage(globalThis[name](...args));';
  const worker = await page.evaluateHandle(
    (code) => new Worker(URL.createObjectURL(new Blob([code], { type: 'text/javascript' }))),
    `${script};${answer}`,
  );
  return {
    name: "Chromium's worker",
    play: (name, ...args) =>
      worker.evaluate(
        (target, message) =>
          new Promise<string[]>((resolve, reject) => {
            target.onmessage = ({ data }) => resolve(data);
            target.onerror = ({ message }) => reject(new Error(message));
            target.postMessage(message);
          }),
        [name, args] as const,
      ),
    close: () => browser.close(),
  };
}

/** Reads command line options. An invalid option ends the program with a one-line message. */

const USAGE_ERROR = 2;

export function known(what: string, value: string, all: readonly string[]): string {
  return all.includes(value) ? value : fail(`unknown ${what} "${value}"; known: ${all.join(', ')}`);
}

export function wholeNumber(name: string, text: string): number {
  const value = Number(text);
  return text !== '' && Number.isInteger(value) && value >= 0
    ? value
    : fail(`--${name} takes a whole number, not "${text}"`);
}

/** `parseArgs` throws if an option is unknown. */
export function orFail<Options>(parse: () => Options): Options {
  try {
    return parse();
  } catch (error) {
    return fail((error as Error).message);
  }
}

export function fail(message: string): never {
  process.stderr.write(`${message}\n`);
  process.exit(USAGE_ERROR);
}

/** Reads options of the command line; whatever is wrong ends the program with one clear line. */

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

/** `parseArgs` throws for an option that it does not know. */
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

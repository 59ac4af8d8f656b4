import { i18n } from '#ui/language/i18n';

/* Numbers and times are formatted for the language that is selected when the function is called. */

export function formatNumber(value: number, options?: Intl.NumberFormatOptions): string {
  return i18n.formatNumber(value, options);
}

/**
 * For narrow places. Shortens large numbers only: 12,345 stays, and 123,456 becomes 123K or 12万. Never rounds
 * up, because nobody should seem able to pay a price that is a little too high for them.
 */
export function formatAmount(value: number): string {
  return formatNumber(value, { notation: value < 100_000 ? 'standard' : 'compact', roundingMode: 'trunc' });
}

export function formatDate(date: Date | number | string, options?: Intl.DateTimeFormatOptions): string {
  return i18n.formatDate(new Date(date), options);
}

/** For English: "1 match", "2 matches". */
export function plural(count: number, one: string, many = `${one}s`): string {
  return `${formatNumber(count)} ${count === 1 ? one : many}`;
}

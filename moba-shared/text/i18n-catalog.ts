import { DEFAULT_LOCALE, type Locale } from '#shared/text/locale';
import { formatMessage, type MessageParams } from '#shared/text/message-format';

type MessageMap = Readonly<Record<string, string>>;
type LocaleListener = (locale: Locale) => void;

interface I18nOptions {
  locale: Locale;
  catalog: Partial<Record<Locale, MessageMap>>;
  onMissing?: (key: string, locale: Locale) => void;
}

/** Texts by key in several languages, one of which is selected. */
export class I18nCatalog {
  private locale: Locale;
  private readonly catalog: I18nOptions['catalog'];
  private readonly listeners = new Set<LocaleListener>();
  private readonly onMissing: I18nOptions['onMissing'];

  constructor({ locale, catalog, onMissing }: I18nOptions) {
    this.locale = locale;
    this.catalog = catalog;
    this.onMissing = onMissing;
  }

  readonly getLocale = (): Locale => this.locale;

  setLocale(locale: Locale): void {
    if (locale === this.locale) return;
    this.locale = locale;
    this.tellListeners();
  }

  /** Also for texts that arrive after their language was selected. */
  tellListeners(): void {
    for (const listener of this.listeners) listener(this.locale);
  }

  addMessages(locale: Locale, messages: MessageMap): void {
    this.catalog[locale] = { ...this.catalog[locale], ...messages };
  }

  /** Returns a function that removes the listener. */
  readonly onChange = (listener: LocaleListener): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  has(key: string, locale = this.locale): boolean {
    return this.template(key, locale) !== undefined;
  }

  /** The text in the selected language, otherwise in the default one, otherwise the key itself. */
  readonly t = (key: string, params?: MessageParams): string => {
    if (!this.has(key)) this.onMissing?.(key, this.locale);
    const template = this.template(key, this.locale) ?? this.template(key, DEFAULT_LOCALE);
    return template === undefined ? key : formatMessage(template, params, this.locale);
  };

  /** A text about game content, for example ("hero", "lyra", "name"). */
  readonly tc = (kind: string, id: string, field: string, params?: MessageParams): string =>
    this.t(`content.${kind}.${id}.${field}`, params);

  formatNumber(value: number, options?: Intl.NumberFormatOptions): string {
    return value.toLocaleString(this.locale, options);
  }

  formatDate(
    date: Date | number,
    options: Intl.DateTimeFormatOptions = { dateStyle: 'medium', timeStyle: 'short' },
  ): string {
    return new Intl.DateTimeFormat(this.locale, options).format(date);
  }

  private template(key: string, locale: Locale): string | undefined {
    const messages = this.catalog[locale];
    return messages && Object.hasOwn(messages, key) ? messages[key] : undefined;
  }
}

import type { Browser, Locator, Page } from 'playwright-core';
import type { LocalServer } from '#server/local-server';
import { PATIENCE_MS } from '../scene/launch-browser.ts';
import { drawNoScenes, findPageFaults, notePaintedTexts } from './page-faults.ts';
import type { VisitorKind } from './visitor-kinds.ts';

/** One walk of one route: where it takes place, and what it has found. */
export interface Visit {
  browser: Browser;
  server: LocalServer;
  kind: VisitorKind;
  /** Without 3D: the scenes live, but nothing of them is drawn. */
  isFlat: boolean;
  pictureOf(stop: string): string;
  pictures: string[];
  faults: string[];
}

type Label = string | RegExp;
type Role = Parameters<Page['getByRole']>[0];

const PRESSABLE: readonly Role[] = [
  'button',
  'tab',
  'radio',
  'switch',
  'checkbox',
  'menuitem',
  'option',
  'link',
];

/** A player with a browser of their own, who uses only what a player can see. */
export class Visitor {
  private readonly expectedFailures: RegExp[] = [];
  /** Each is told at the first stop that has it. */
  private readonly toldFaults = new Set<string>();

  private constructor(
    readonly page: Page,
    private readonly visit: Visit,
  ) {
    page.on('pageerror', (error) => visit.faults.push(error.stack ?? String(error)));
    page.on('console', (message) => {
      // A failed request is told below, with its address.
      if (message.type() === 'error' && !message.text().startsWith('Failed to load resource'))
        this.failed(message.text());
    });
    page.on('response', (response) => {
      if (response.status() >= 400) this.failed(`${response.status()} for ${response.url()}`);
    });
    page.on('requestfailed', (request) => {
      const reason = request.failure()?.errorText;
      if (reason !== 'net::ERR_ABORTED') this.failed(`${reason} for ${request.url()}`);
    });
  }

  static async arrive(visit: Visit): Promise<Visitor> {
    const { viewport, isPhone, locale } = visit.kind;
    const context = await visit.browser.newContext({
      viewport,
      locale,
      hasTouch: isPhone,
      isMobile: isPhone,
    });
    context.setDefaultTimeout(PATIENCE_MS);
    // The first line lets functions that the tools' compiler has named run in the page.
    await context.addInitScript(`globalThis.__name = (named) => named;
      if (location.origin !== 'null') localStorage.vantor_rift_locale ??= '${locale}';`);
    await context.addInitScript(notePaintedTexts);
    if (visit.isFlat) await context.addInitScript(drawNoScenes);
    return new Visitor(await context.newPage(), visit);
  }

  get isPhone(): boolean {
    return this.visit.kind.isPhone;
  }

  get server(): LocalServer {
    return this.visit.server;
  }

  /** Another player at the same server. */
  companion(): Promise<Visitor> {
    return Visitor.arrive(this.visit);
  }

  /** The pages to come draw what the lowest quality shows: for walks that are about deeds, not looks. */
  async drawLess(): Promise<void> {
    await this.page.addInitScript(`if (location.origin !== 'null')
      localStorage.vantor_rift_client_settings_v1 ??= '{"quality":"low","mobilePerfMigratedV1":true}';`);
  }

  say<Text>(zh: Text, en: Text): Text {
    return this.visit.kind.locale === 'zh-CN' ? zh : en;
  }

  async open(address = ''): Promise<void> {
    await this.page.goto(new URL(address, this.server.url).href);
  }

  /** The control of that label in the top window, or on the screen while no window is open. */
  async control(zh: Label, en: Label = zh): Promise<Locator> {
    const windows = this.page.getByRole('dialog').filter({ visible: true });
    const scope = (await windows.count()) > 0 ? windows.last() : this.page;
    const name = this.say(zh, en);
    const controls = PRESSABLE.map((role) => scope.getByRole(role, { name }));
    return controls.reduce((any, next) => any.or(next)).first();
  }

  async press(zh: Label, en: Label = zh): Promise<void> {
    await this.pressOn(await this.control(zh, en));
  }

  /** With a finger on a phone, with the mouse elsewhere. */
  pressOn(control: Locator): Promise<void> {
    return this.isPhone ? control.tap() : control.click();
  }

  /** Waits until the text shows. */
  see(zh: Label, en: Label = zh): Promise<void> {
    return this.page.getByText(this.say(zh, en)).filter({ visible: true }).first().waitFor();
  }

  /** From now on, failed requests and logged errors that match are part of the walk. */
  expectFailure(pattern: RegExp): void {
    this.expectedFailures.push(pattern);
  }

  /** Photographs the page, and notes what a player would frown at. */
  async stop(name: string): Promise<void> {
    await this.page.evaluate(async () => {
      await document.fonts.ready;
      const eager = [...document.images].filter((image) => image.loading !== 'lazy');
      await Promise.allSettled(eager.map((image) => image.decode()));
    });
    const path = this.visit.pictureOf(name);
    await this.page.screenshot({ path, animations: 'disabled' });
    this.visit.pictures.push(path);
    for (const fault of await this.page.evaluate(findPageFaults)) {
      if (!this.toldFaults.has(fault)) this.visit.faults.push(`${name}: ${fault}`);
      this.toldFaults.add(fault);
    }
  }

  private failed(what: string): void {
    if (!this.expectedFailures.some((pattern) => pattern.test(what))) this.visit.faults.push(what);
  }
}

import type { Browser, Locator, Page } from 'playwright-core';
import type { LocalServer } from '#server/local-server';
import { DOUBLE_TAP_MS } from '#ui/layers/tap-count';
import { PATIENCE_MS } from '../scene/launch-browser.ts';
import { drawNoScenes, findPageFaults, notePaintedTexts, reportBrokenShaders } from './page-faults.ts';
import type { VisitorKind } from './visitor-kinds.ts';

/** One walk along a route: its surroundings, and the faults found so far. */
export interface Visit {
  browser: Browser;
  server: LocalServer;
  kind: VisitorKind;
  /** 3D scenes run, but are not drawn. */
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

/** A player with a separate browser, who uses only what is visible on the screen. */
export class Visitor {
  /** The local server refuses what casters ask of a speech service. */
  private readonly expectedFailures = [/ for .*\/caster-(?:log|tts)$/];
  /** Each fault is reported only at the first stop where it occurs. */
  private readonly toldFaults = new Set<string>();

  private constructor(
    readonly page: Page,
    private readonly visit: Visit,
  ) {
    page.on('pageerror', (error) => visit.faults.push(error.stack ?? String(error)));
    page.on('console', (message) => {
      // Failed requests are reported below, with their address.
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
    const { viewport, isPhone, notchPx, locale } = visit.kind;
    const context = await visit.browser.newContext({
      viewport,
      locale,
      hasTouch: isPhone,
      isMobile: isPhone,
    });
    context.setDefaultTimeout(PATIENCE_MS);
    // The compiler of the tools adds calls to `__name` to functions, which the page must therefore provide.
    await context.addInitScript(`globalThis.__name = (named) => named;
      if (location.origin !== 'null') localStorage.vantor_rift_locale ??= '${locale}';`);
    await context.addInitScript(notePaintedTexts);
    await context.addInitScript(reportBrokenShaders);
    if (visit.isFlat) await context.addInitScript(drawNoScenes);
    const page = await context.newPage();
    if (notchPx) {
      const device = await context.newCDPSession(page);
      const insets = { left: notchPx, right: notchPx };
      await device.send('Emulation.setSafeAreaInsetsOverride', { insets });
    }
    return new Visitor(page, visit);
  }

  get isPhone(): boolean {
    return this.visit.kind.isPhone;
  }

  get server(): LocalServer {
    return this.visit.server;
  }

  /** Opens another player on the same server. */
  companion(): Promise<Visitor> {
    return Visitor.arrive(this.visit);
  }

  /** Pages opened from now on use the lowest quality, for walks that do not test the graphics. */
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

  /** The control with this label in the top window, or on the screen if no window is open. */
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

  /** Presses with a finger on a phone, otherwise with the mouse. */
  async pressOn(control: Locator): Promise<void> {
    if (!this.isPhone) return control.click();
    // Otherwise, two buttons at the same place would be pressed by one double tap.
    await this.page.waitForTimeout(DOUBLE_TAP_MS);
    await control.tap();
  }

  /** Waits until the text is visible. */
  see(zh: Label, en: Label = zh): Promise<void> {
    return this.page.getByText(this.say(zh, en)).filter({ visible: true }).first().waitFor();
  }

  /** From now on, matching failed requests and logged errors are expected. */
  expectFailure(pattern: RegExp): void {
    this.expectedFailures.push(pattern);
  }

  /** Photographs the page, and notes everything that would bother a player. */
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

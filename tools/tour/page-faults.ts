/**
 * Runs before the page's scripts: records all texts that canvases draw and voices speak, for
 * `findPageFaults`.
 */
export function notePaintedTexts(): void {
  const texts = new Set<string>();
  Object.assign(globalThis, { paintedTexts: texts });
  const { fillText } = CanvasRenderingContext2D.prototype;
  CanvasRenderingContext2D.prototype.fillText = function (text, ...place) {
    texts.add(text);
    fillText.call(this, text, ...place);
  };
  const { speak } = SpeechSynthesis.prototype;
  SpeechSynthesis.prototype.speak = function (line) {
    texts.add(line.text);
    speak.call(this, line);
  };
}

/** Runs before the page's scripts: reports shaders that do not compile, which the built game does not ask. */
export function reportBrokenShaders(): void {
  const seen = new WeakSet<WebGLProgram>();
  const { useProgram } = WebGL2RenderingContext.prototype;
  WebGL2RenderingContext.prototype.useProgram = function (program) {
    useProgram.call(this, program);
    if (!program || seen.has(program)) return;
    seen.add(program);
    if (this.getProgramParameter(program, this.LINK_STATUS) === false)
      console.error('Broken shader:', this.getProgramInfoLog(program));
  };
}

/** Runs before the page's scripts: makes drawing 3D scenes almost free. */
export function drawNoScenes(): void {
  const { viewport } = WebGL2RenderingContext.prototype;
  const nothing = () => {};
  Object.assign(WebGL2RenderingContext.prototype, {
    drawArrays: nothing,
    drawElements: nothing,
    drawArraysInstanced: nothing,
    drawElementsInstanced: nothing,
    // Also skips draw calls made through extensions.
    viewport(this: WebGL2RenderingContext) {
      viewport.call(this, 0, 0, 0, 0);
    },
  });
}

/** Runs in the page, so it can use nothing from outside this function. */
export function findPageFaults(): string[] {
  const SLACK_PX = 2;
  const faults = new Set<string>();
  const isShown = (element: Element) =>
    element.checkVisibility({ opacityProperty: true, visibilityProperty: true });
  const quote = (element: Element) =>
    `"${(element.ariaLabel ?? element.textContent ?? '').trim().slice(0, 40)}"`;
  const sticksOut = (inner: DOMRect, outer: DOMRect) =>
    Math.max(
      outer.left - inner.left,
      inner.right - outer.right,
      outer.top - inner.top,
      inner.bottom - outer.bottom,
    ) > SLACK_PX;
  const isInList = (element: Element | null): boolean =>
    element !== null &&
    (/auto|scroll/.test(getComputedStyle(element).overflow) || isInList(element.parentElement));

  // biome-ignore lint/performance/useDomNodeTextContent: only what is shown counts
  for (const [word] of document.body.innerText.matchAll(
    /\bundefined\b|\bNaN\b|\[object \w+\]|\{[a-z]\w*\}/g,
  )) {
    faults.add(`the page says ${word}`);
  }

  if (document.documentElement.lang === 'en-US') {
    const { paintedTexts } = globalThis as unknown as { paintedTexts: Set<string> };
    const said = [...paintedTexts];
    paintedTexts.clear();
    for (const element of document.body.querySelectorAll<HTMLElement>('*')) {
      // The options of a closed list are not visible yet.
      if (!isShown(element.closest('select') ?? element)) continue;
      for (const { nodeType, nodeValue } of element.childNodes)
        if (nodeType === Node.TEXT_NODE) said.push(nodeValue ?? '');
      for (const name of ['aria-label', 'title', 'placeholder', 'alt'])
        said.push(element.getAttribute(name) ?? '');
    }
    for (const text of said) {
      const isLanguageSwitch = /^(中文|语言 \/ Language)$/.test(text.trim());
      if (/\p{Script=Han}/u.test(text) && !isLanguageSwitch) faults.add(`"${text.trim()}" is Chinese`);
    }
  }

  const page = document.documentElement;
  if (page.scrollWidth > innerWidth + SLACK_PX || page.scrollHeight > innerHeight + SLACK_PX)
    faults.add('the page scrolls');

  const screen = new DOMRect(0, 0, innerWidth, innerHeight);
  for (const control of document.querySelectorAll('button, a[href], input, select, textarea')) {
    if (
      isShown(control) &&
      !isInList(control.parentElement) &&
      sticksOut(control.getBoundingClientRect(), screen)
    ) {
      faults.add(`the control ${quote(control)} lies outside the screen`);
    }
  }

  // The area that reacts to a finger may be larger than the visible control, so the page is asked what lies
  // around the centre of each control.
  const TARGET_PX = 40;
  const isCutOff = (inner: DOMRect, box: Element | null): boolean =>
    box !== null &&
    ((/auto|scroll/.test(getComputedStyle(box).overflow) && sticksOut(inner, box.getBoundingClientRect())) ||
      isCutOff(inner, box.parentElement));
  const isPhone = matchMedia('(pointer: coarse)').matches;
  const inUse = 'a[href], :is(button, input, select, textarea):enabled';
  for (const control of isPhone ? document.querySelectorAll(inUse) : []) {
    // In the layout editor, the controls of a battle have their true size on a smaller screen.
    if (getComputedStyle(control).cursor === 'grab') continue;
    const target = control.closest('label') ?? control;
    const room = target.getBoundingClientRect();
    const { width, height } = room;
    const [x, y] = [room.x + width / 2, room.y + height / 2];
    const isHit = (dx: number, dy: number) => {
      const there = document.elementFromPoint(x + dx, y + dy);
      // The area may also end at the edge of the screen.
      return there === null || target.contains(there);
    };
    if (!isShown(control) || !isHit(0, 0) || isCutOff(room, target.parentElement)) continue;
    const reach = (dx: number, dy: number) => {
      let px = 0;
      while (px < TARGET_PX && isHit(dx * px, dy * px)) px++;
      return px;
    };
    const hitWidth = reach(-1, 0) + reach(1, 0);
    if (Math.min(hitWidth, reach(0, -1) + reach(0, 1)) < TARGET_PX - SLACK_PX)
      faults.add(
        `a finger misses the control ${quote(control)} of ${Math.round(width)} x ${Math.round(height)}`,
      );
  }

  // Phones have the least room. What fits there fits everywhere.
  for (const box of isPhone ? document.body.querySelectorAll<HTMLElement>('*') : []) {
    const { textOverflow, webkitLineClamp } = getComputedStyle(box);
    const isCut =
      (textOverflow === 'ellipsis' && box.scrollWidth > box.clientWidth) ||
      (webkitLineClamp !== 'none' && box.scrollHeight > box.clientHeight + SLACK_PX);
    if (isCut && isShown(box)) faults.add(`the text ${quote(box)} is cut`);
  }

  // Texts that end in an ellipsis, scroll, or are only for screen readers do not count as spilling.
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  for (let text = walker.nextNode(); text; text = walker.nextNode()) {
    let box = text.parentElement;
    if (!(box instanceof HTMLElement) || !text.textContent?.trim() || !isShown(box)) continue;
    while (box.parentElement && /^(inline|contents)$/.test(getComputedStyle(box).display))
      box = box.parentElement;
    const style = getComputedStyle(box);
    const isShortened = style.textOverflow === 'ellipsis' || style.webkitLineClamp !== 'none';
    if (isShortened || /auto|scroll/.test(style.overflow) || box.offsetWidth <= 1) continue;
    range.selectNodeContents(text);
    const written = range.getBoundingClientRect();
    const room = box.getBoundingClientRect();
    // Letters may be taller than a narrow line.
    const leeway = Number.parseFloat(style.fontSize) / 2;
    const spills =
      written.width > 0 &&
      sticksOut(
        written,
        new DOMRect(room.x - leeway, room.y - leeway, room.width + 2 * leeway, room.height + 2 * leeway),
      );
    if (spills) faults.add(`the text ${quote(box)} spills out of its box`);
  }
  return [...faults];
}

import type { Locator, Page } from 'playwright-core';

declare global {
  interface Window {
    firstPaint: Promise<number>;
    afterPress: (expectedText: string) => Promise<number>;
    scheduler: { postTask: (task: () => void, options: { priority: 'user-blocking' }) => void };
  }
}

/**
 * Runs in every page before the page's own scripts. Checks in each frame whether a text is visible,
 * and then records the time of the next paint. Unlike the browser's paint timing, this also works
 * for text in reused or moved elements.
 */
export function installPaintWatcher(openingText: string): void {
  const findVisibleTexts = (expectedText: string): Node[] => {
    const found = document.evaluate(`//body//text()[contains(., "${expectedText}")]`, document);
    const seen: Node[] = [];
    for (let node = found.iterateNext(); node; node = found.iterateNext()) {
      const element = node.parentElement!;
      const { width, top, bottom } = element.getBoundingClientRect();
      const isShown = element.checkVisibility({ opacityProperty: true, visibilityProperty: true });
      if (isShown && width > 0 && top >= 0 && bottom <= window.innerHeight) seen.push(node);
    }
    return seen;
  };
  const waitForPaint = (expectedText: string): Promise<number> => {
    // The text may already be visible, for example in the list of chats, so look for new
    // occurrences only.
    const alreadyVisible = findVisibleTexts(expectedText);
    const deadline = performance.now() + 30_000;
    return new Promise((resolve, reject) => {
      const checkFrame = () => {
        if (findVisibleTexts(expectedText).every((node) => alreadyVisible.includes(node))) {
          if (performance.now() < deadline) requestAnimationFrame(checkFrame);
          else reject(new Error(`The page does not show "${expectedText}"`));
          return;
        }
        const onPaint = () => {
          resolve(performance.now());
          // Pause the page until the benchmark has read how long the page's scripts have run.
          // Without an attached debugger, this statement does nothing.
          debugger;
        };
        // With this priority, the task runs right after the current frame is painted.
        window.scheduler.postTask(onPaint, { priority: 'user-blocking' });
      };
      requestAnimationFrame(checkFrame);
    });
  };

  window.firstPaint = waitForPaint(openingText);
  window.afterPress = (expectedText) =>
    new Promise((resolve) => {
      const onPress = ({ timeStamp }: Event) =>
        resolve(waitForPaint(expectedText).then((time) => time - timeStamp));
      window.addEventListener('click', onPress, { capture: true, once: true });
    });
}

/** Returns the milliseconds from the navigation to the first paint of the expected text. */
export async function measureOpeningTime(page: Page, url: string): Promise<number> {
  await page.goto(url, { waitUntil: 'commit' });
  return page.evaluate(() => window.firstPaint);
}

/**
 * Prepares a press. The returned function presses the button and resolves to the milliseconds until
 * the text is visible. The press uses the button's position, so that no other script runs in the
 * page meanwhile.
 */
export async function preparePress(
  button: Locator,
  expectedText: string,
): Promise<() => Promise<number>> {
  const page = button.page();
  await button.click({ trial: true });
  const place = await button.boundingBox();
  if (!place) throw new Error('The button has disappeared');
  // Wrap the promise in an object, so that `evaluateHandle` does not wait for the promise.
  const painted = await page.evaluateHandle(
    (text) => ({ time: window.afterPress(text) }),
    expectedText,
  );
  return async () => {
    await page.mouse.click(place.x + place.width / 2, place.y + place.height / 2);
    return painted.evaluate(({ time }) => time);
  };
}

export async function measureTimeAfterPress(
  button: Locator,
  expectedText: string,
): Promise<number> {
  const press = await preparePress(button, expectedText);
  return press();
}

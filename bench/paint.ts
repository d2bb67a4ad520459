import type { Locator, Page } from 'playwright-core';

declare global {
  interface Window {
    firstPaint: Promise<number>;
    afterPress: (words: string) => Promise<number>;
    scheduler: { postTask: (task: () => void, options: { priority: 'user-blocking' }) => void };
  }
}

/**
 * Runs in every page before its own scripts and looks for words once in every frame. That finds
 * them also in rows that are moved, shown or filled anew after they were made, which the browser's
 * own records of paints leave out. An urgent task from within a frame runs as soon as it is drawn.
 */
export function watchPaints(firstWords: string): void {
  const findSeen = (words: string): Node[] => {
    const found = document.evaluate(`//body//text()[contains(., "${words}")]`, document);
    const seen: Node[] = [];
    for (let node = found.iterateNext(); node; node = found.iterateNext()) {
      const element = node.parentElement!;
      const { width, top, bottom } = element.getBoundingClientRect();
      const isShown = element.checkVisibility({ opacityProperty: true, visibilityProperty: true });
      if (isShown && width > 0 && top >= 0 && bottom <= window.innerHeight) seen.push(node);
    }
    return seen;
  };
  const whenPainted = (words: string): Promise<number> => {
    // A chat's newest words stand in the list of chats too.
    const known = findSeen(words);
    const deadline = performance.now() + 30_000;
    return new Promise((resolve, reject) => {
      const look = () => {
        if (findSeen(words).every((node) => known.includes(node))) {
          if (performance.now() < deadline) requestAnimationFrame(look);
          else reject(new Error(`The page does not show "${words}"`));
          return;
        }
        const onPaint = () => {
          resolve(performance.now());
          // Here a page that is being debugged waits until its figures have been read.
          debugger;
        };
        window.scheduler.postTask(onPaint, { priority: 'user-blocking' });
      };
      requestAnimationFrame(look);
    });
  };

  window.firstPaint = whenPainted(firstWords);
  window.afterPress = (words) =>
    new Promise((resolve) => {
      const onPress = ({ timeStamp }: Event) =>
        resolve(whenPainted(words).then((time) => time - timeStamp));
      window.addEventListener('click', onPress, { capture: true, once: true });
    });
}

/** Milliseconds from the opening of the address to the first words on the screen. */
export async function timeToOpen(page: Page, url: string): Promise<number> {
  await page.goto(url, { waitUntil: 'commit' });
  return page.evaluate(() => window.firstPaint);
}

/**
 * Makes ready for a press that gives the milliseconds until the words are on the screen. It goes by
 * the button's place, so that nothing else runs in the page meanwhile.
 */
export async function preparePress(button: Locator, words: string): Promise<() => Promise<number>> {
  const page = button.page();
  await button.click({ trial: true });
  const place = await button.boundingBox();
  if (!place) throw new Error('What was to be pressed is gone');
  // In an object, so that the promise itself does not hold up the press.
  const painted = await page.evaluateHandle((text) => ({ time: window.afterPress(text) }), words);
  return async () => {
    await page.mouse.click(place.x + place.width / 2, place.y + place.height / 2);
    return painted.evaluate(({ time }) => time);
  };
}

export async function timeAfterPress(button: Locator, words: string): Promise<number> {
  const press = await preparePress(button, words);
  return press();
}

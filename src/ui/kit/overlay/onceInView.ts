interface Page {
  isFocused: () => boolean;
  addListener: (type: 'focus' | 'blur', hear: () => void) => () => void;
}

/**
 * Has a dialog wait until its page is in view, and gives what ends it. An iPhone shows no dialog of a
 * page that another one covers, and one that waited for that would keep all others waiting. So it also
 * gives its place away when the page is covered too early; one that `isUp` by then stays.
 */
export function onceInView(page: Page, begin: () => () => void, isUp: () => boolean): () => void {
  let end = page.isFocused() ? begin() : undefined;
  const stopHearing = [
    page.addListener('focus', () => {
      end ??= begin();
    }),
    page.addListener('blur', () => {
      if (isUp()) return;
      end?.();
      end = undefined;
    }),
  ];
  return () => {
    stopHearing.forEach((stop) => stop());
    end?.();
  };
}

import type { StackPage } from './stackPages';

/**
 * Returns a function that puts a page back into the document after React has removed the page. Call
 * `preparePageReinsertion` before the removal, because removed elements lose their scroll
 * positions. The caller must remove the page again after its closing animation.
 */
export function preparePageReinsertion({ wrapper }: StackPage, below: StackPage): () => void {
  const scrollPositions = Array.from(wrapper.querySelectorAll('*'))
    .filter(({ scrollTop, scrollLeft }) => scrollTop !== 0 || scrollLeft !== 0)
    .map((element) => ({ element, top: element.scrollTop, left: element.scrollLeft }));
  return () => {
    // The user must not press anything on the closed page.
    wrapper.inert = true;
    wrapper.ariaHidden = 'true';
    below.wrapper.after(wrapper);
    scrollPositions.forEach(({ element, top, left }) => {
      element.scrollTop = top;
      element.scrollLeft = left;
    });
  };
}

interface CarouselPage {
  key: string;
  uri: string;
}

/**
 * Returns the pages of a looping carousel. For three images, the pages are 3' 1 2 3 1', where 3'
 * and 1' are copies. After a swipe to a copy, the carousel jumps to the original image.
 */
export function createLoopingPages(images: string[]): CarouselPage[] {
  const pages = images.map((uri, index) => ({ key: `picture-${index}`, uri }));
  const [first, last] = [pages[0], pages.at(-1)];
  if (!first || !last || pages.length < 2) return pages;
  return [{ ...last, key: 'head-copy' }, ...pages, { ...first, key: 'tail-copy' }];
}

/**
 * Returns the page that shows the image itself, not one of the copies at the ends of the carousel.
 */
export const getPageOfImage = (imageIndex: number, count: number): number =>
  count > 1 ? imageIndex + 1 : imageIndex;

export const getImageIndexOnPage = (page: number, count: number): number =>
  count > 1 ? (page - 1 + count) % count : 0;

/**
 * Returns the page of the original image if `page` shows a copy. Otherwise returns `page` itself.
 */
export const getOriginalPage = (page: number, count: number): number =>
  getPageOfImage(getImageIndexOnPage(page, count), count);

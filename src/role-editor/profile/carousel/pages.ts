interface PicturePage {
  key: string;
  uri: string;
}

/**
 * The pictures as pages that go round: before the first stands a copy of the last, and after the
 * last one of the first.
 */
export function toPages(pictures: string[]): PicturePage[] {
  const pages = pictures.map((uri, index) => ({ key: `picture-${index}`, uri }));
  const [first, last] = [pages[0], pages.at(-1)];
  if (!first || !last || pages.length < 2) return pages;
  return [{ ...last, key: 'head-copy' }, ...pages, { ...first, key: 'tail-copy' }];
}

/** The page that shows this picture itself, and no copy of it. */
export const pageOf = (picture: number, count: number): number =>
  count > 1 ? picture + 1 : picture;

/** The picture that a page shows. */
export const pictureOn = (page: number, count: number): number =>
  count > 1 ? (page - 1 + count) % count : 0;

/**
 * Joins the pages of a list. New posts move older ones to the next page, so an item may be in two
 * pages, and is kept only once.
 */
export function joinPages<Item extends { id: string }>(pages: { items: Item[] }[] = []): Item[] {
  const items = pages.flatMap((page) => page.items);
  return [...new Map(items.map((item) => [item.id, item])).values()];
}

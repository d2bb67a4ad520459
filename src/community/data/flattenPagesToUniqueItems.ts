/**
 * Joins the pages of a list, without duplicates. New posts move older ones to the next page, so two
 * pages may contain the same item.
 */
export function flattenPagesToUniqueItems<Item extends { id: string }>(
  pages: { items: Item[] }[] = [],
): Item[] {
  const items = pages.flatMap((page) => page.items);
  return [...new Map(items.map((item) => [item.id, item])).values()];
}

/** New posts push older ones on to the next page, where they must not stand a second time. */
export function joinPages<Item extends { id: string }>(pages: { items: Item[] }[] = []): Item[] {
  const items = pages.flatMap((page) => page.items);
  return [...new Map(items.map((item) => [item.id, item])).values()];
}

/** How far two texts are the same from their start. */
function sharedStart(one: string, other: string): number {
  let length = 0;
  while (length < one.length && one[length] === other[length]) length += 1;
  return length;
}

/** What an edit put into a text, and what stands before and after it. */
export function findInsertion(before: string, text: string) {
  const start = sharedStart(before, text);
  const reverse = (part: string) => part.slice(start).split('').reverse().join('');
  const end = text.length - sharedStart(reverse(before), reverse(text));
  return { head: text.slice(0, start), inserted: text.slice(start, end), tail: text.slice(end) };
}

/** Of what was inserted, as much as there is room for. No emoji is cut in two. */
export function fitText(before: string, text: string, maxLength: number): string {
  const { head, inserted, tail } = findInsertion(before, text);
  const room = Math.max(0, maxLength - head.length - tail.length);
  return head + inserted.slice(0, room).replace(/[\ud800-\udbff]$/, '') + tail;
}

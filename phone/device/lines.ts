import type { Layout, Measure } from './layout';
import { setTimeout } from './node';
import { isText, textOf, type View } from './View';
import type { ViewTree } from './ViewTree';

/** In milliseconds. A text that is cut for less than two of them is still on its way to its place. */
const GLANCE = 150;

/** An iPhone leaves out each line that does not fit into its text, be it by a hair. */
export function createLines(
  tree: ViewTree,
  { roomOf }: Layout,
  measureText: Measure,
  onProblem: (problem: string) => void,
) {
  let before: string[] = [];
  let isLooking = false;

  function describe(view: View): string[] {
    const words = isText(view) && view.props.opacity !== 0 && textOf(view).trim();
    const room = roomOf(view);
    if (!words || !room) return [];
    // A frame ends with a whole pixel, and words may stand beyond it.
    const { height } = measureText(view, room.width + 0.4);
    return height > room.height
      ? [`"${words}" is ${room.height} high, and its lines ${height}`]
      : [];
  }

  function look(): void {
    isLooking = false;
    const cut = tree.views().flatMap(describe);
    cut
      .filter((text) => before.includes(text))
      .forEach((text) => onProblem(`An iPhone leaves out lines: ${text}`));
    before = cut;
    if (cut.length > 0) update();
  }

  function update(): void {
    if (isLooking) return;
    isLooking = true;
    setTimeout(look, GLANCE);
  }

  return { update };
}

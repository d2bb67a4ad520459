import type { Layout, Measure } from './layout';
import { setTimeout } from './node';
import { isText, textOf, type View } from './View';
import type { ViewTree } from './ViewTree';

/**
 * Interval between checks, in milliseconds. A text that is cut off in only one check may still be
 * moving.
 */
const GLANCE = 150;

/**
 * Reports texts that are too high for their frame. An iPhone leaves out each line that does not fit
 * completely.
 */
export function createLines(
  tree: ViewTree,
  { getAvailableSize }: Layout,
  measureText: Measure,
  onProblem: (problem: string) => void,
) {
  let previouslyCutOff: string[] = [];
  let isLooking = false;

  function describe(view: View): string[] {
    const words = isText(view) && view.props.opacity !== 0 && textOf(view).trim();
    const room = getAvailableSize(view);
    if (!words || !room) return [];
    // Frames are rounded to whole pixels, so a text may be slightly wider.
    const { height } = measureText(view, room.width + 0.4);
    return height > room.height
      ? [`"${words}" needs a height of ${height} and has ${room.height}`]
      : [];
  }

  function look(): void {
    isLooking = false;
    const cut = tree.views().flatMap(describe);
    cut
      .filter((text) => previouslyCutOff.includes(text))
      .forEach((text) => onProblem(`An iPhone hides lines of a text: ${text}`));
    previouslyCutOff = cut;
    if (cut.length > 0) update();
  }

  function update(): void {
    if (isLooking) return;
    isLooking = true;
    setTimeout(look, GLANCE);
  }

  return { update };
}

import type { Layout, TextMeasurer } from './layout';
import { setTimeout } from './node';
import { getText, isTextView, type SimulatedView } from './SimulatedView';
import type { ViewTree } from './ViewTree';

/**
 * Interval between checks, in milliseconds. Text is reported only if it is cut off in two
 * successive checks, because its frame may still be changing during the first check.
 */
const CHECK_INTERVAL_MS = 150;

/**
 * Reports texts that are taller than their frame. An iPhone hides each line that does not fit
 * completely.
 */
export function createTextOverflowCheck(
  tree: ViewTree,
  { getAvailableSize }: Layout,
  measureText: TextMeasurer,
  onProblem: (problem: string) => void,
) {
  let previouslyCutOff: string[] = [];
  let isCheckScheduled = false;

  function describe(view: SimulatedView): string[] {
    const words = isTextView(view) && view.props.opacity !== 0 && getText(view).trim();
    const availableSize = getAvailableSize(view);
    if (!words || !availableSize) return [];
    // Measure with a slightly larger width, because frames are rounded to whole pixels.
    const { height } = measureText(view, availableSize.width + 0.4);
    return height > availableSize.height
      ? [`"${words}" needs a height of ${height} and has ${availableSize.height}`]
      : [];
  }

  function check(): void {
    isCheckScheduled = false;
    const cutOff = tree.getVisibleViews().flatMap(describe);
    cutOff
      .filter((text) => previouslyCutOff.includes(text))
      .forEach((text) => onProblem(`An iPhone hides lines of a text: ${text}`));
    previouslyCutOff = cutOff;
    if (cutOff.length > 0) update();
  }

  function update(): void {
    if (isCheckScheduled) return;
    isCheckScheduled = true;
    setTimeout(check, CHECK_INTERVAL_MS);
  }

  return { update };
}

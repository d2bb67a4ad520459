import { isText, isWindow, readAll, textOf, type View } from './View';
import type { ViewTree } from './ViewTree';

const nameOf = (view: View): string => view.props.accessibilityLabel || readAll(view).slice(0, 60);

/**
 * Lists elements on all open screens that VoiceOver on an iPhone cannot reach. VoiceOver treats an
 * accessible view as a single element and skips accessible views inside it.
 */
export function findUnreached(tree: ViewTree): string[] {
  const found: string[] = [];
  const walk = (view: View, outer?: View) => {
    const around = isWindow(view) ? undefined : outer;
    const isOne = view.props.accessible === true && !isText(view);
    if (isOne && around) found.push(`"${nameOf(view)}" in "${nameOf(around)}"`);
    view.children.forEach((child) => walk(child, around ?? (isOne ? view : undefined)));
  };
  [...tree.roots.values()].flat().forEach((root) => walk(root));
  return found;
}

const isScroller = ({ name }: View): boolean => name.endsWith('ScrollView');

/**
 * Lists texts that TalkBack on Android does not read aloud. In a list, TalkBack reads the label of
 * each labelled view and skips the texts inside, except for those in pressable elements.
 */
export function findUnsaid(tree: ViewTree): string[] {
  const found: string[] = [];
  const walk = (view: View, isInList: boolean, outer?: View) => {
    const { accessible, focusable, accessibilityLabel } = view.props;
    const isStop = accessible === true || focusable === true;
    const text = isText(view) && !isStop && textOf(view);
    if (text && outer && !nameOf(outer).includes(text))
      found.push(`"${textOf(view)}" in "${nameOf(outer)}"`);
    if (isText(view) || isStop) return;
    const named = isInList && accessibilityLabel ? view : undefined;
    const isStillInList = isScroller(view) || (isInList && !named);
    view.children.forEach((child) =>
      walk(child, isStillInList, isWindow(child) ? undefined : (outer ?? named)),
    );
  };
  [...tree.roots.values()].flat().forEach((root) => walk(root, false));
  return found;
}

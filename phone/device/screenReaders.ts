import {
  getText,
  isTextView,
  isWindowView,
  joinTextsInView,
  type SimulatedView,
} from './SimulatedView';
import type { ViewTree } from './ViewTree';

const getLabel = (view: SimulatedView): string =>
  view.props.accessibilityLabel || joinTextsInView(view).slice(0, 60);

/**
 * Lists elements on all open screens that VoiceOver on an iPhone cannot reach. VoiceOver treats an
 * accessible view as a single element and skips accessible views inside it.
 */
export function findElementsThatVoiceOverSkips(tree: ViewTree): string[] {
  const found: string[] = [];
  const walk = (view: SimulatedView, outer?: SimulatedView) => {
    const accessibleParent = isWindowView(view) ? undefined : outer;
    const isSingleElement = view.props.accessible === true && !isTextView(view);
    if (isSingleElement && accessibleParent)
      found.push(`"${getLabel(view)}" in "${getLabel(accessibleParent)}"`);
    view.children.forEach((child) =>
      walk(child, accessibleParent ?? (isSingleElement ? view : undefined)),
    );
  };
  [...tree.roots.values()].flat().forEach((root) => walk(root));
  return found;
}

const isScrollView = ({ name }: SimulatedView): boolean => name.endsWith('ScrollView');

/**
 * Lists texts that TalkBack on Android does not read aloud. In a list, TalkBack reads the label of
 * each labelled view and skips the texts inside, except for those in pressable elements.
 */
export function findTextsThatTalkBackSkips(tree: ViewTree): string[] {
  const found: string[] = [];
  const walk = (view: SimulatedView, isInList: boolean, outer?: SimulatedView) => {
    const { accessible, focusable, accessibilityLabel } = view.props;
    const isFocusStop = accessible === true || focusable === true;
    const text = isTextView(view) && !isFocusStop && getText(view);
    if (text && outer && !getLabel(outer).includes(text))
      found.push(`"${getText(view)}" in "${getLabel(outer)}"`);
    if (isTextView(view) || isFocusStop) return;
    const labelledView = isInList && accessibilityLabel ? view : undefined;
    const isStillInList = isScrollView(view) || (isInList && !labelledView);
    view.children.forEach((child) =>
      walk(child, isStillInList, isWindowView(child) ? undefined : (outer ?? labelledView)),
    );
  };
  [...tree.roots.values()].flat().forEach((root) => walk(root, false));
  return found;
}

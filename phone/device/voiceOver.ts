import { isText, isWindow, readAll, type View } from './View';
import type { ViewTree } from './ViewTree';

const nameOf = (view: View): string => view.props.accessibilityLabel || readAll(view).slice(0, 60);

/**
 * What nobody can reach who listens to an iPhone, on each screen that is open: it takes a view that is
 * accessible for one thing, and all that stands in it for a part of that.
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

import type { Screen } from '../device/screen';
import { readAll, textOf, type View } from '../device/View';

/**
 * Lists rendering faults on the screen: class names without a style, and views without a size or
 * smaller than their style says.
 */
export function findLost(screen: Screen): string[] {
  const told = (view: View): string => `${view.name} "${readAll(view).slice(0, 40)}"`;
  return screen.tree.views().flatMap((view) => {
    const found: string[] = [];
    const { className } =
      (view.handle as { memoizedProps?: { className?: string } }).memoizedProps ?? {};
    if (className) found.push(`class names unread: ${told(view)}: ${className}`);
    const { width, height } = screen.frameOf(view);
    const isText = view.name === 'RCTText' && textOf(view).trim();
    const isPicture = /Image|RNSVGSvgView/.test(view.name);
    if ((isText || isPicture) && (width < 1 || height < 1))
      found.push(`no size: ${told(view)} ${width} x ${height}`);
    for (const child of view.name === 'RCTText' ? [] : screen.tree.shown(view)) {
      const { width: wanted, maxWidth, position, flexShrink } = child.props;
      if (wanted !== '100%' || maxWidth !== undefined || position === 'absolute' || flexShrink)
        continue;
      const room = width - paddingOf(view, 'Left') - paddingOf(view, 'Right');
      const actualWidth = screen.frameOf(child).width;
      if (actualWidth < room - 4)
        found.push(`too narrow: ${told(child)} ${actualWidth} of ${room}`);
    }
    return found;
  });
}

const paddingOf = ({ props }: View, side: 'Left' | 'Right'): number =>
  props[`padding${side}`] ?? props.paddingHorizontal ?? props.padding ?? 0;

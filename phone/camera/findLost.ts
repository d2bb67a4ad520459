import type { Screen } from '../device/screen';
import { readAll, textOf, type View } from '../device/View';

/** What stands on the screen and cannot be seen as it was meant: class names that nobody read, things without a size or with less than theirs. */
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
      const has = screen.frameOf(child).width;
      if (has < room - 4) found.push(`too narrow: ${told(child)} ${has} of ${room}`);
    }
    return found;
  });
}

const paddingOf = ({ props }: View, side: 'Left' | 'Right'): number =>
  props[`padding${side}`] ?? props.paddingHorizontal ?? props.padding ?? 0;

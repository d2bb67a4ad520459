import type { SimulatedScreen } from '../device/screen';
import { getText, joinTextsInView, type SimulatedView } from '../device/SimulatedView';

/**
 * Lists rendering faults on the screen: class names that have no effect, views without a size, and
 * views that are narrower than their style demands.
 */
export function findRenderingFaults(screen: SimulatedScreen): string[] {
  const describe = (view: SimulatedView): string =>
    `${view.name} "${joinTextsInView(view).slice(0, 40)}"`;
  return screen.tree.getVisibleViews().flatMap((view) => {
    const faults: string[] = [];
    const { className } =
      (view.handle as { memoizedProps?: { className?: string } }).memoizedProps ?? {};
    if (className) faults.push(`class names unread: ${describe(view)}: ${className}`);
    const { width, height } = screen.frameOf(view);
    const isText = view.name === 'RCTText' && getText(view).trim();
    const isPicture = /Image|RNSVGSvgView/.test(view.name);
    if ((isText || isPicture) && (width < 1 || height < 1))
      faults.push(`no size: ${describe(view)} ${width} x ${height}`);
    for (const child of view.name === 'RCTText' ? [] : screen.tree.shown(view)) {
      const { width: styleWidth, maxWidth, position, flexShrink } = child.props;
      if (styleWidth !== '100%' || maxWidth !== undefined || position === 'absolute' || flexShrink)
        continue;
      const availableWidth = width - getPadding(view, 'Left') - getPadding(view, 'Right');
      const actualWidth = screen.frameOf(child).width;
      if (actualWidth < availableWidth - 4)
        faults.push(`too narrow: ${describe(child)} ${actualWidth} of ${availableWidth}`);
    }
    return faults;
  });
}

const getPadding = ({ props }: SimulatedView, side: 'Left' | 'Right'): number =>
  props[`padding${side}`] ?? props.paddingHorizontal ?? props.padding ?? 0;

import { useRef } from 'react';
import { View, type ViewStyle } from 'react-native';
import type { SlideDirection } from './pageAnimations';
import type { StackPageProps } from './stackPageProps';
import { usePageAnimation } from './usePageAnimation';

/**
 * The route that contains the tabs. Its page is not a `main` landmark, because each tab is a
 * landmark of its own.
 */
const TABS_ROUTE = '(tabs)';

const PAGE_STYLE: ViewStyle = { flex: 1 };
/** `willChange` lets the browser prepare the animation, which saves a frame when a chat opens. */
const TABS_PAGE_STYLE = { ...PAGE_STYLE, willChange: 'transform' } as ViewStyle;

/**
 * Sets the attribute `data-page`, by which `stackPages.ts` and `focusPageTitle.ts` find the pages.
 * Typed as `object`, because React Native's types do not contain `dataSet`.
 */
const PAGE_ATTRIBUTE: object = { dataSet: { page: '' } };

function getSlideDirection(options: StackPageProps['options']): SlideDirection | undefined {
  if (options.animation === 'none') return undefined;
  const isModal = options.presentation?.toLowerCase().endsWith('modal') ?? false;
  return isModal ? 'upwards' : 'sideways';
}

/**
 * A page of the browser's stack navigator. It is the `main` landmark for screen readers, and
 * animates when it opens, closes, or is covered by another page.
 */
export function BrowserPageTransition({ route, options, navigation, children }: StackPageProps) {
  const page = useRef<View>(null);
  const isTabs = route.name === TABS_ROUTE;
  // Read the focus during the render. The navigator's focus events arrive only after the next paint,
  // which would already show the new page. The navigator re-renders its pages in any case.
  usePageAnimation(page, navigation.isFocused(), getSlideDirection(options));
  return (
    <View
      ref={page}
      role={isTabs ? undefined : 'main'}
      style={isTabs ? TABS_PAGE_STYLE : PAGE_STYLE}
      {...PAGE_ATTRIBUTE}
    >
      {children}
    </View>
  );
}

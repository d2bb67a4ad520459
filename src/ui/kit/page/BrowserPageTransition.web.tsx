import { useEffectEvent, useLayoutEffect, useRef, type RefObject } from 'react';
import { View, type ViewStyle } from 'react-native';
import { animatePageClosing, animatePageOpening, keepCoveredPageVisible } from './pageAnimations';
import './trackKeyboardUse';
import type { StackPageProps } from './stackPageProps';

/**
 * The route that contains the tabs. Its page is not a `main` landmark, because each tab is a
 * landmark of its own.
 */
const TABS_ROUTE = '(tabs)';

const PAGE_STYLE: ViewStyle = { flex: 1 };
/** `willChange` lets the browser prepare the animation, which saves a frame when a chat opens. */
const TABS_PAGE_STYLE = { ...PAGE_STYLE, willChange: 'transform' } as ViewStyle;

/**
 * Sets the attribute `data-page`, which other files use to find the pages in the document. Typed as
 * `object`, because React Native's types do not contain `dataSet`.
 */
const PAGE_ATTRIBUTE: object = { dataSet: { page: '' } };

function usePageAnimation(
  page: RefObject<View | null>,
  isFocused: boolean,
  { animation, presentation }: StackPageProps['options'],
): void {
  const isAnimated = animation !== 'none';
  const direction = presentation?.toLowerCase().endsWith('modal') ? 'upwards' : 'sideways';
  /** Whether the page has had focus before. The opening animation runs only the first time. */
  const hasOpened = useRef(false);

  const handleFocusChange = useEffectEvent((element: HTMLElement) => {
    if (isFocused && !hasOpened.current) {
      hasOpened.current = true;
      if (isAnimated) animatePageOpening(element, direction);
    }
    // A page without focus is either covered by another page, or was mounted in advance and never
    // opened.
    if (!isFocused && hasOpened.current) keepCoveredPageVisible(element);
  });
  const handleUnmount = useEffectEvent((element: HTMLElement) => {
    if (isAnimated) animatePageClosing(element, direction);
  });

  useLayoutEffect(() => {
    // On the web, refs contain DOM elements.
    handleFocusChange(page.current as unknown as HTMLElement);
  }, [page, isFocused]);
  useLayoutEffect(() => {
    const element = page.current as unknown as HTMLElement;
    // This cleanup function runs while the page is still in the document.
    return () => handleUnmount(element);
  }, [page]);
}

/**
 * A page of the browser's stack navigator. It is the `main` landmark for screen readers, and
 * animates when it opens, closes, or is covered by another page.
 */
export function BrowserPageTransition({ route, options, navigation, children }: StackPageProps) {
  const page = useRef<View>(null);
  const isTabs = route.name === TABS_ROUTE;
  // Reading `isFocused()` during a render is safe here, because the navigator re-renders its pages
  // whenever the focus changes.
  usePageAnimation(page, navigation.isFocused(), options);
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

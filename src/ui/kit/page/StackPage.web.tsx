import { useLayoutEffect, useRef } from 'react';
import { View, type ViewStyle } from 'react-native';
import '../navigation/browserSteps';
import { enter, exit, stayBelow } from './pageMotion';
import './showFocus';
import type { StackPageProps } from './stackPageProps';

/** The tabs have a landmark each. */
const TABS = '(tabs)';

const PAGE: ViewStyle = { flex: 1 };
/** The browser keeps it ready to move, which saves a frame when a chat opens over it. */
const BELOW_MOST = { ...PAGE, willChange: 'transform' } as ViewStyle;

/** A page of the browser: the landmark of its content, which comes and goes with a motion. */
export function StackPage({ route, options, navigation, children }: StackPageProps) {
  const page = useRef<View>(null);
  const isTabs = route.name === TABS;
  // A page may be drawn unseen before it is called for.
  const isCalled = navigation.isFocused();
  const hasCome = useRef(false);
  const isStill = options.animation === 'none';
  const direction = options.presentation?.toLowerCase().endsWith('modal') ? 'upwards' : 'sideways';

  useLayoutEffect(() => {
    if (isCalled === hasCome.current) return;
    if (!isCalled) {
      stayBelow(page.current as unknown as HTMLElement);
      return;
    }
    hasCome.current = true;
    if (!isStill) enter(page.current as unknown as HTMLElement, direction);
  }, [isCalled, isStill, direction]);

  useLayoutEffect(() => {
    const element = page.current as unknown as HTMLElement;
    return () => {
      if (!isStill) exit(element, direction);
    };
  }, [isStill, direction]);

  return (
    <View
      ref={page}
      role={isTabs ? undefined : 'main'}
      style={isTabs ? BELOW_MOST : PAGE}
      {...{ dataSet: { page: '' } }}
    >
      {children}
    </View>
  );
}

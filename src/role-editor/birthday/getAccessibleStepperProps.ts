import type { ViewProps } from 'react-native';

const STEP_BY_KEY: Partial<Record<string, 1 | -1>> = { ArrowUp: -1, ArrowDown: 1 };
const STEP_BY_ACTION: Partial<Record<string, 1 | -1>> = { decrement: -1, increment: 1 };

/**
 * Returns props for a view whose value can be changed in steps, with the arrow keys or with a
 * screen reader.
 */
export function getAccessibleStepperProps(step: (direction: 1 | -1) => void): ViewProps {
  const keyProps = {
    onKeyDown: (event: { key: string; preventDefault: () => void }) => {
      const direction = STEP_BY_KEY[event.key];
      if (!direction) return;
      event.preventDefault();
      step(direction);
    },
  };
  return {
    // Spread `keyProps`, because the type of the props lacks `onKeyDown`, which only browsers
    // support.
    ...keyProps,
    tabIndex: 0,
    accessibilityActions: [{ name: 'increment' }, { name: 'decrement' }],
    onAccessibilityAction: ({ nativeEvent }) => {
      const direction = STEP_BY_ACTION[nativeEvent.actionName];
      if (direction) step(direction);
    },
  };
}

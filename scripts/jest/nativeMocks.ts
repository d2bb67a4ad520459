import type { ModalProps } from 'react-native';
import 'react-native-gesture-handler/jestSetup';

/* Mocks of native modules, for tests that render components. */

jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual('react-native-safe-area-context/jest/mock').default,
);
jest.mock('react-native-keyboard-controller', () =>
  jest.requireActual('react-native-keyboard-controller/jest'),
);

/**
 * Calls `onShow` and `onDismiss`, because the app waits for these calls on iPhones before it opens
 * the next modal. Unlike on a phone, unmounting a modal also calls `onDismiss`.
 */
jest.mock('react-native/Libraries/Modal/Modal', () => {
  const { Component, createElement } = jest.requireActual<typeof import('react')>('react');
  const { default: MockModal } = jest.requireActual('@react-native/jest-preset/jest/mocks/Modal');
  class Modal extends Component<ModalProps> {
    override componentDidMount() {
      this.notify(false);
    }
    override componentDidUpdate({ visible = true }: ModalProps) {
      this.notify(visible);
    }
    override componentWillUnmount() {
      this.props.onDismiss?.();
    }
    private notify(wasVisible: boolean) {
      const { visible = true, onShow, onDismiss } = this.props;
      if (visible === wasVisible) return;
      if (visible) onShow?.({} as never);
      else onDismiss?.();
    }
    override render() {
      return createElement(MockModal, this.props);
    }
  }
  return { __esModule: true, default: Modal };
});

import type { ModalProps } from 'react-native';
import 'react-native-gesture-handler/jestSetup';

/** What the drawn tests need of a phone beside the common set-up. */
jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual('react-native-safe-area-context/jest/mock').default,
);
jest.mock('react-native-keyboard-controller', () =>
  jest.requireActual('react-native-keyboard-controller/jest'),
);

/**
 * A dialog says at once that it is there, and that it has gone: on an iPhone the next one waits for
 * that. One that is taken away while it is open says so, too, which spares the tests a wait; a phone is
 * silent then.
 */
jest.mock('react-native/Libraries/Modal/Modal', () => {
  const { Component, createElement } = jest.requireActual<typeof import('react')>('react');
  const { default: Drawn } = jest.requireActual('@react-native/jest-preset/jest/mocks/Modal');
  class Modal extends Component<ModalProps> {
    override componentDidMount() {
      this.tell(false);
    }
    override componentDidUpdate({ visible = true }: ModalProps) {
      this.tell(visible);
    }
    override componentWillUnmount() {
      this.props.onDismiss?.();
    }
    private tell(wasThere: boolean) {
      const { visible = true, onShow, onDismiss } = this.props;
      if (visible === wasThere) return;
      if (visible) onShow?.({} as never);
      else onDismiss?.();
    }
    override render() {
      return createElement(Drawn, this.props);
    }
  }
  return { __esModule: true, default: Modal };
});

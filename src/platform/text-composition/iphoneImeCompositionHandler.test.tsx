import { TextInput } from 'react-native';
import { iphoneImeCompositionHandler } from './iphoneImeCompositionHandler';

jest.mock('expo', () => ({ requireOptionalNativeModule: () => null }));

test('a build without the native module also waits for the autocorrected word', () => {
  jest.useFakeTimers();
  jest.spyOn(TextInput.State, 'currentlyFocusedInput').mockReturnValue({} as never);
  const press = jest.fn();
  iphoneImeCompositionHandler.finishWord(press);
  expect(press).not.toHaveBeenCalled();
  jest.runAllTimers();
  expect(press).toHaveBeenCalledTimes(1);
});

import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { TextInput } from 'react-native';
import { Button } from './Button';

const mockFinishWord = jest.fn();
jest.mock('expo', () => ({
  ...jest.requireActual('expo'),
  requireOptionalNativeModule: () => ({
    finishWord: () => mockFinishWord(),
    refuseGuesses: () => undefined,
  }),
}));

const mockField = jest.spyOn(TextInput.State, 'currentlyFocusedInput');

function Form({ onSave }: { onSave: (text: string) => void }) {
  const [text, setText] = useState('');
  return (
    <>
      <TextInput testID="field" value={text} onChangeText={setText} />
      <Button text="Save" onPress={() => onSave(text)} />
    </>
  );
}

function openForm({ isTyping }: { isTyping: boolean }) {
  mockField.mockReturnValue((isTyping ? {} : null) as never);
  const onSave = jest.fn();
  render(<Form onSave={onSave} />);
  const write = (text: string) => fireEvent.changeText(screen.getByTestId('field'), text);
  write('I saw teh');
  fireEvent.press(screen.getByText('Save'));
  return { onSave, write };
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
});
afterEach(() => jest.useRealTimers());

test('a button runs once, with the word that iOS has corrected after the press', () => {
  const { onSave, write } = openForm({ isTyping: true });
  expect(mockFinishWord).toHaveBeenCalledTimes(1);
  expect(onSave).not.toHaveBeenCalled();
  write('I saw the');
  fireEvent.press(screen.getByText('Save'));
  act(() => jest.runAllTimers());
  expect(onSave.mock.calls).toEqual([['I saw the']]);
});

test("a button's action runs even if its screen has unmounted meanwhile", () => {
  const { onSave } = openForm({ isTyping: true });
  screen.unmount();
  jest.runAllTimers();
  expect(onSave.mock.calls).toEqual([['I saw teh']]);
});

test('without a keyboard, a button runs its action at once', () => {
  const { onSave } = openForm({ isTyping: false });
  expect(onSave).toHaveBeenCalledTimes(1);
});

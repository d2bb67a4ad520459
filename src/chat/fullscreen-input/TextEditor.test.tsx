import { act, fireEvent, screen } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import { ThemeProvider } from '@/ui/theme';
import { TextEditor, type TextEditorSaveResult } from './TextEditor';

test('the user cannot change the text while it is being saved', async () => {
  let finishSaving: (result: TextEditorSaveResult) => void = () => undefined;
  const onSave = () => new Promise<TextEditorSaveResult>((resolve) => (finishSaving = resolve));
  renderRouter(
    { index: () => <TextEditor savedText="I am Tom" onSave={onSave} /> },
    { wrapper: ThemeProvider },
  );
  const getField = () => screen.getByPlaceholderText('Enter text');
  fireEvent.changeText(getField(), 'I am a badword');
  fireEvent.press(screen.getByRole('button', { name: 'Save' }));
  fireEvent.changeText(getField(), 'I am a badword and Tom');
  expect(getField().props.value).toBe('I am a badword');

  await act(async () => finishSaving({ isSaved: false, text: 'I am a' }));
  expect(getField().props.value).toBe('I am a');
  fireEvent.changeText(getField(), 'I am a gardener');
  expect(getField().props.value).toBe('I am a gardener');
});

import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { checkStickerDescription } from '@/ai/stickers';
import { i18n } from '@/core/i18n';
import { ThemeProvider } from '@/ui/theme';
import { CustomStickerModal } from './CustomStickerModal';

jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  useNavigation: () => ({ isFocused: () => true, addListener: () => () => undefined }),
}));
jest.mock('@/ai/stickers', () => ({ checkStickerDescription: jest.fn() }));

test('the user cannot change the sticker while it is being saved', async () => {
  let approve = () => {};
  jest
    .mocked(checkStickerDescription)
    .mockReturnValue(new Promise((resolve) => (approve = () => resolve({ isApproved: true }))));
  const change = jest.fn();
  const onConfirm = jest.fn(async () => false);
  render(
    <ThemeProvider>
      <CustomStickerModal
        visible
        description="happy"
        previewUri="cat.png"
        onConfirm={onConfirm}
        onClose={jest.fn()}
        onUploadPress={change}
        onDescriptionChange={change}
      />
    </ThemeProvider>,
  );
  const changeSticker = () => {
    fireEvent.changeText(screen.getByLabelText(i18n.t('描述')), 'sad');
    fireEvent.press(screen.getByLabelText(i18n.t('点击上传')));
  };
  fireEvent.press(screen.getByText(i18n.t('保存定制')));
  changeSticker();
  expect(change).not.toHaveBeenCalled();
  await act(async () => approve());
  expect(onConfirm).toHaveBeenCalledWith('happy');
  changeSticker();
  expect(change).toHaveBeenCalledTimes(2);
});

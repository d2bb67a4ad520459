import { fireEvent, render, screen } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import { ThemeProvider } from '@/ui/theme';
import { ColorPicker } from './ColorPicker';

test('an incomplete code is replaced when the user drags without leaving the text field', () => {
  const onChange = jest.fn();
  render(
    <ThemeProvider>
      <ColorPicker initialColor="#FF0000" onChange={onChange} />
    </ThemeProvider>,
  );
  const field = screen.getByLabelText(i18n.t('颜色代码'));
  fireEvent.changeText(field, ' 00ff00');
  expect(onChange).toHaveBeenLastCalledWith('#00ff00');
  fireEvent.changeText(field, '#4');
  expect(field.props.value).toBe('#4');
  const decrementHue = { nativeEvent: { actionName: 'decrement' } };
  fireEvent(screen.getByLabelText(i18n.t('色相')), 'accessibilityAction', decrementHue);
  expect(onChange).toHaveBeenLastCalledWith('#2bff00');
  expect(field.props.value).toBe('#2BFF00');
  expect(onChange).toHaveBeenCalledTimes(2);
});

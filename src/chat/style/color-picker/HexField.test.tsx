/*
 * Checks that a half-typed code gives way to a new `color` prop, and that the field shows codes in
 * capitals.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import { HexField } from './HexField';

test('an incomplete code is replaced when the user picks a colour without leaving the field', () => {
  const onChange = jest.fn();
  const getCode = () => screen.getByLabelText(i18n.t('颜色代码')).props.value;
  const { rerender } = render(<HexField color="#112233" onChange={onChange} />);
  fireEvent.changeText(screen.getByLabelText(i18n.t('颜色代码')), '#4');
  expect(getCode()).toBe('#4');
  rerender(<HexField color="#ff9cbe" onChange={onChange} />);
  expect(getCode()).toBe('#FF9CBE');
  rerender(<HexField color="#112233" onChange={onChange} />);
  expect(getCode()).toBe('#112233');
  // Neither the incomplete `#4` nor a colour that arrives through props counts as a code entered
  // by the user.
  expect(onChange).not.toHaveBeenCalled();
});

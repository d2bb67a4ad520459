import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { Badge } from './Badge';

test.each([
  ['a dot', {}, undefined],
  ['a dot for a count of 0', { count: 0 }, undefined],
  ['an empty circle', { count: 0, variant: 'number' as const }, undefined],
  ['a number', { count: 7 }, '7'],
  ['at most 99+', { count: 120 }, '99+'],
  ['a dot in place of a number', { count: 7, variant: 'dot' as const }, undefined],
  ['its children', { count: 7, children: <Text>new</Text> }, 'new'],
])('shows %s', (_, props, text) => {
  render(<Badge {...props} />);
  const shown = screen.queryByText(/./);
  expect(shown && [shown.props.children].flat().join('')).toBe(text ?? null);
});

import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { LinkRow } from './LinkRow';

jest.mock('expo-router', () => ({}));

test('the badge is visible beside the title', () => {
  render(<LinkRow title="Chat" analyticsName="chat" to="/setting" badge={<Text>New</Text>} />);
  expect(screen.getByText('New')).toBeVisible();
});

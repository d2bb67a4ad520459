import { fireEvent, render, screen } from '@testing-library/react-native';
import { Linking } from 'react-native';
import { AnnouncementBody } from './AnnouncementBody';

test.each([
  ['Hold the button', 'Ho'],
  ['👩‍🚀👍🏽 off we go', '👩‍🚀👍🏽'],
  ['🇯🇵e\u0301te\u0301', '🇯🇵e\u0301'],
])('enlarges the first two characters of "%s"', (content, firstCharacters) => {
  render(<AnnouncementBody content={content} />);
  expect(screen.getByText(firstCharacters)).toBeTruthy();
});

test('a text that begins with a link has no enlarged characters, and the link opens', () => {
  const open = jest.spyOn(Linking, 'openURL').mockResolvedValue(true);
  render(<AnnouncementBody content="[Rules](https://a.example/b) for all" />);
  expect(screen.queryByText(' f')).toBeNull();
  fireEvent.press(screen.getByRole('link', { name: 'Rules' }));
  expect(open).toHaveBeenCalledWith('https://a.example/b');
});

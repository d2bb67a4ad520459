import { fireEvent, render, screen } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import type { LocalMessage } from '@/model';
import { ThemeProvider } from '@/ui/theme';
import { MessageItem, type MessageItemProps } from './MessageItem';

jest.mock('@/core/profile', () => ({
  useProfile: () => ({ profile: { id: 'u1', name: 'Me' } }),
  getUserId: () => 'u1',
}));

const resendMessage = jest.fn();

function draw(message: Partial<LocalMessage>, more: Partial<MessageItemProps> = {}) {
  const whole: LocalMessage = { id: 'm1', role: 'user', content: 'hi', createdAt: 1, ...message };
  render(
    <ThemeProvider>
      <MessageItem message={whole} unread={false} resendMessage={resendMessage} {...more} />
    </ThemeProvider>,
  );
  return whole;
}

test('a message that did not get through can be sent again', () => {
  const message = draw({}, { delivery: 'failed' });
  fireEvent.press(screen.getByRole('button', { name: i18n.t('发送失败，重试') }));
  expect(resendMessage).toHaveBeenCalledWith(message);
});

test('a role message without anything to show takes its day and the divider with it', () => {
  const flags = { showTimeMsg: true, showUnreadDivider: true };
  const divider = i18n.t('以下为尚未阅读的消息');
  draw({ role: 'assistant', content: '{"type":"ban"}' }, flags);
  expect(screen.queryByText(divider)).toBeNull();
  draw({ role: 'assistant', content: '{"type":"text","content":"hi"}' }, flags);
  expect(screen.getByText(divider)).toBeTruthy();
});

test.each([
  ['42', '42'],
  ['{"type":"text","content":"with a quote"}', 'with a quote'],
  ['{"type":"transfer","amount":520,"transferRoleId":"u1"}', i18n.t('你发起了一笔转账')],
])('the user said %s', (content, shown) => {
  draw({ content });
  expect(screen.getByText(shown)).toBeTruthy();
});

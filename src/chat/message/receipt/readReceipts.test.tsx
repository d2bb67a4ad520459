import { render, screen } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';
import { ThemeProvider } from '@/ui/theme';
import { MessageContext, type UndeliveredReason } from '../MessageContext';
import { MsgTag } from './MsgTag';
import { EmbeddedReadReceiptTag } from './readReceipts';
import type { ReadReceiptProps } from './receiptTagProps';

const mockStyle: { readReceiptStyleKey: ReadReceiptStyleKey } = { readReceiptStyleKey: 'default' };
jest.mock('../style/useChatStyleConfig', () => ({ useChatStyleConfig: () => mockStyle }));

const createdAt = new Date(2026, 2, 7, 9, 5).getTime();

/**
 * Renders the read receipts of a message from the user. Returns the texts beside the bubble,
 * followed by the texts inside the bubble.
 */
function renderReceipts(
  style: ReadReceiptStyleKey,
  facts: ReadReceiptProps,
  delivery?: UndeliveredReason,
  contact?: Contact,
): string {
  mockStyle.readReceiptStyleKey = style;
  const { recalled, ...rest } = facts;
  const message = { id: 'm', role: 'user', content: 'hi', createdAt } as const;
  const handlers = { onResend: () => undefined };
  render(
    <ThemeProvider>
      <MessageContext value={{ message, contact, ...handlers, delivery, ...rest }}>
        <MsgTag right recalled={recalled} />
        <EmbeddedReadReceiptTag {...facts} createdAt={createdAt} waiting={delivery === 'waiting'} />
      </MessageContext>
    </ThemeProvider>,
  );
  return screen
    .queryAllByText(/./)
    .map(({ props }) => String(props.children))
    .join(' ');
}

const t = (key: string) => i18n.t(key);
const WAITING = t('等待网络');
const RECALLED = t('已撤回');

test.each([
  ['default', `09:05 ${t('未读')}`, `09:05 ${RECALLED}`, `09:05 ${WAITING}`, '09:05'],
  ['SIDEBAR_LABEL', `${t('未读')} 09:05`, `${RECALLED} 09:05`, `${WAITING} 09:05`, '09:05'],
  ['HOLLOW_CIRCLE', '09:05', '09:05', `${WAITING} 09:05`, '09:05'],
  ['FILLED_CIRCLE', '09:05', '09:05', `${WAITING} 09:05`, '09:05'],
  ['INLINE_CHECK', '09:05', RECALLED, `${WAITING} 09:05`, '09:05'],
] as const)(
  'the style %s shows the time and state of a message',
  (style, unread, recalled, waiting, hidden) => {
    expect(renderReceipts(style, { unread: true })).toBe(unread);
    expect(renderReceipts(style, { recalled: true })).toBe(recalled);
    expect(renderReceipts(style, {}, 'waiting')).toBe(waiting);
    expect(renderReceipts(style, { hideReadStatus: true })).toBe(hidden);
    // In all styles, a failed message has a retry button.
    expect(renderReceipts(style, {}, 'failed')).toContain(t('重试'));
  },
);

test('messages to a deleted role show no read status', () => {
  const deletedRole = { id: 'noa', name: 'Noa', sourceDeleted: true };
  expect(renderReceipts('default', {}, undefined, deletedRole)).toBe('09:05');
  expect(renderReceipts('default', {}, 'waiting', deletedRole)).toBe(`09:05 ${WAITING}`);
  expect(renderReceipts('default', { recalled: true }, undefined, deletedRole)).toBe(
    `09:05 ${RECALLED}`,
  );
});

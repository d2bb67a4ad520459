import { render, screen } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';
import { ThemeProvider } from '@/ui/theme';
import { MessageContext, type Delivery } from '../MessageContext';
import { MsgTag } from './MsgTag';
import { EmbeddedReadReceiptTag } from './readReceipts';
import type { ReceiptProps } from './tagProps';

const mockStyle: { readReceiptStyleKey: ReadReceiptStyleKey } = { readReceiptStyleKey: 'default' };
jest.mock('../style/useChatStyleConfig', () => ({ useChatStyleConfig: () => mockStyle }));

const createdAt = new Date(2026, 2, 7, 9, 5).getTime();

/**
 * Renders the receipts beside and inside a bubble of the user, and returns their texts in this
 * order.
 */
function read(
  style: ReadReceiptStyleKey,
  facts: ReceiptProps,
  delivery?: Delivery,
  contact?: Contact,
): string {
  mockStyle.readReceiptStyleKey = style;
  const { recalled, ...rest } = facts;
  const message = { id: 'm', role: 'user', content: 'hi', createdAt } as const;
  const handlers = { editMessage: () => undefined, onResend: () => undefined };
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
    expect(read(style, { unread: true })).toBe(unread);
    expect(read(style, { recalled: true })).toBe(recalled);
    expect(read(style, {}, 'waiting')).toBe(waiting);
    expect(read(style, { hideReadStatus: true })).toBe(hidden);
    // In all styles, a failed message can be sent again.
    expect(read(style, {}, 'failed')).toContain(t('重试'));
  },
);

test('messages to a deleted role show no read status', () => {
  const gone = { id: 'noa', name: 'Noa', sourceDeleted: true };
  expect(read('default', {}, undefined, gone)).toBe('09:05');
  expect(read('default', {}, 'waiting', gone)).toBe(`09:05 ${WAITING}`);
  expect(read('default', { recalled: true }, undefined, gone)).toBe(`09:05 ${RECALLED}`);
});

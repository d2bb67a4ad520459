import { render } from '@testing-library/react-native';
import type { LocalMessage } from '@/model';
import { useMessageContext, type MessageContextValue } from '../../message/MessageContext';
import { OwnRow, type GetRowFacts } from './OwnRow';

jest.mock('@/platform/audio', () => ({}));

const drawn = jest.fn<void, [MessageContextValue]>();
function Hint() {
  drawn(useMessageContext());
  return null;
}

const message: LocalMessage = { id: 'm', role: 'system', content: 'Mika joined', createdAt: 1 };
const shared = {
  message,
  unread: false,
  resendMessage: jest.fn(),
  deleteMessage: jest.fn(),
  editMessage: jest.fn(),
  onQuote: jest.fn(),
};
const systemView = <Hint />;
const groupInfo = { id: 'g', title: 'Tea', type: 'GROUP' } as const;

test('a row uses the props of its message, and re-renders only when one of them changes', () => {
  const mention = jest.fn();
  /** Returns new objects and functions on each call, as groups do. */
  const by =
    (name: string): GetRowFacts =>
    ({ id }) => ({
      contact: { id: `writer-of-${id}`, name },
      handlers: { onMentionContact: (contact) => mention(name, contact.id) },
      onQuote: undefined,
      cid: 'c',
      hideReadStatus: true,
      groupInfo,
      systemView,
    });
  const { rerender } = render(<OwnRow {...shared} getFacts={by('Mika')} />);
  rerender(<OwnRow {...shared} getFacts={by('Mika')} />);
  expect(drawn).toHaveBeenCalledTimes(1);

  rerender(<OwnRow {...shared} getFacts={by('Mika Sato')} />);
  expect(drawn).toHaveBeenCalledTimes(2);
  const row = drawn.mock.lastCall![0];
  expect(row).toMatchObject({ cid: 'c', hideReadStatus: true, groupInfo, onQuote: undefined });
  row.onMentionContact?.(row.contact!);
  expect(mention).toHaveBeenCalledWith('Mika Sato', 'writer-of-m');
});

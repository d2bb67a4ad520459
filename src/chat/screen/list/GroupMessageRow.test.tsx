import { render } from '@testing-library/react-native';
import type { LocalMessage } from '@/model';
import { useMessageContext, type MessageContextValue } from '../../message/MessageContext';
import { GroupMessageRow, type GroupMessageRowPropsGetter } from './GroupMessageRow';

jest.mock('@/platform/audio', () => ({}));

const onRender = jest.fn<void, [MessageContextValue]>();
function SystemView() {
  onRender(useMessageContext());
  return null;
}

const message: LocalMessage = { id: 'm', role: 'system', content: 'Mika joined', createdAt: 1 };
const sharedProps = {
  message,
  unread: false,
  resendMessage: jest.fn(),
  deleteMessage: jest.fn(),
  editMessage: jest.fn(),
  onQuote: jest.fn(),
};
const systemView = <SystemView />;
const groupInfo = { id: 'g', title: 'Tea', type: 'GROUP' } as const;

test('a row uses the props of its message, and re-renders only when one of them changes', () => {
  const mention = jest.fn();
  /**
   * Returns a `getRowProps` function that creates new objects and functions on each call, like the
   * one in the app.
   */
  const createGetter =
    (name: string): GroupMessageRowPropsGetter =>
    ({ id }) => ({
      contact: { id: `writer-of-${id}`, name },
      handlers: { onMentionContact: (contact) => mention(name, contact.id) },
      onQuote: undefined,
      cid: 'c',
      hideReadStatus: true,
      groupInfo,
      systemContent: systemView,
    });
  const { rerender } = render(
    <GroupMessageRow {...sharedProps} getRowProps={createGetter('Mika')} />,
  );
  rerender(<GroupMessageRow {...sharedProps} getRowProps={createGetter('Mika')} />);
  expect(onRender).toHaveBeenCalledTimes(1);

  rerender(<GroupMessageRow {...sharedProps} getRowProps={createGetter('Mika Sato')} />);
  expect(onRender).toHaveBeenCalledTimes(2);
  const row = onRender.mock.lastCall![0];
  expect(row).toMatchObject({ cid: 'c', hideReadStatus: true, groupInfo, onQuote: undefined });
  row.onMentionContact?.(row.contact!);
  expect(mention).toHaveBeenCalledWith('Mika Sato', 'writer-of-m');
});

import type { LocalMessage } from '@/model';
import {
  MessageItem,
  type MessageItemHandlers,
  type MessageItemProps,
} from '../../message/MessageItem';
import { useMemoizedContactForMessageRows } from '../../message/useMemoizedContactForMessageRows';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';

/** The props that differ from row to row, such as the member who has sent the message. */
interface GroupMessageRowOverrides extends Partial<Omit<MessageItemProps, 'message'>> {
  /**
   * The event handlers of the row. The row does not re-render if only the handlers have changed.
   */
  handlers?: Partial<MessageItemHandlers>;
}

export type GroupMessageRowPropsGetter = (message: LocalMessage) => GroupMessageRowOverrides;

interface GroupMessageRowProps extends MessageItemProps {
  getRowProps: GroupMessageRowPropsGetter;
}

const NO_HANDLERS = {};

/** The row of a message in a group. Shows the member who has sent the message. */
export function GroupMessageRow({ getRowProps, ...sharedProps }: GroupMessageRowProps) {
  const { contact, handlers = NO_HANDLERS, ...ownProps } = getRowProps(sharedProps.message);
  const stableHandlers = useStableCallbacks(handlers);
  return (
    <MessageItem
      {...sharedProps}
      {...ownProps}
      {...stableHandlers}
      contact={useMemoizedContactForMessageRows(contact)}
    />
  );
}

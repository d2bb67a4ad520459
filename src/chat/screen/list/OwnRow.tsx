import type { LocalMessage } from '@/model';
import {
  MessageItem,
  type MessageItemHandlers,
  type MessageItemProps,
} from '../../message/MessageItem';
import { useRowContact } from '../../message/useRowContact';
import { useSteadyHandlers } from '@/ui/kit/useSteadyHandlers';

/** What a row has of its own. It comes before what the list gives to all rows. */
interface RowFacts extends Partial<Omit<MessageItemProps, 'message'>> {
  /** Functions that may be made anew each time: the row is not drawn again for them. */
  handlers?: Partial<MessageItemHandlers>;
}

export type GetRowFacts = (message: LocalMessage) => RowFacts;

interface OwnRowProps extends MessageItemProps {
  getFacts: GetRowFacts;
}

const NONE = {};

/** A row of a chat in which many speak, each message with a contact of its own. */
export function OwnRow({ getFacts, ...shared }: OwnRowProps) {
  const { contact, handlers = NONE, ...facts } = getFacts(shared.message);
  const own = useSteadyHandlers(handlers);
  return <MessageItem {...shared} {...facts} {...own} contact={useRowContact(contact)} />;
}

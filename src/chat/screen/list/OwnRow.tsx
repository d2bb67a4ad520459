import type { LocalMessage } from '@/model';
import {
  MessageItem,
  type MessageItemHandlers,
  type MessageItemProps,
} from '../../message/MessageItem';
import { useRowContact } from '../../message/useRowContact';
import { useSteadyHandlers } from '@/ui/kit/useSteadyHandlers';

/** Props for the row of a single message. They override the props that all rows share. */
interface RowFacts extends Partial<Omit<MessageItemProps, 'message'>> {
  /** Callbacks. They may change on each render without re-rendering the row. */
  handlers?: Partial<MessageItemHandlers>;
}

export type GetRowFacts = (message: LocalMessage) => RowFacts;

interface OwnRowProps extends MessageItemProps {
  getFacts: GetRowFacts;
}

const NONE = {};

/** The row of a message in a group, with the contact of its sender. */
export function OwnRow({ getFacts, ...shared }: OwnRowProps) {
  const { contact, handlers = NONE, ...facts } = getFacts(shared.message);
  const own = useSteadyHandlers(handlers);
  return <MessageItem {...shared} {...facts} {...own} contact={useRowContact(contact)} />;
}

/** @jsxImportSource react */
import { useEffect, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { type PlainMessage, PlainMessageList } from './PlainMessageList';
import { readMixedChatMessages } from './seedMixedChat';

/** Shows the messages of the chat `MIXED_CHAT_ID` as plain text. */
export function PlainMixedChat() {
  const { height } = useWindowDimensions();
  const [rows, setRows] = useState<PlainMessage[]>([]);
  useEffect(() => {
    void readMixedChatMessages().then(setRows);
  }, []);
  return <PlainMessageList rows={rows} drawDistance={height * 1.5} />;
}

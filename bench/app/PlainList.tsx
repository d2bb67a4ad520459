/** @jsxImportSource react */
import { useEffect, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { type PlainMessage, PlainMessages } from './PlainMessages';
import { readMixedChat } from './seedMixedChat';

/** Renders the chat that has messages of every kind, but shows each message as plain text. */
export function PlainList() {
  const { height } = useWindowDimensions();
  const [rows, setRows] = useState<PlainMessage[]>([]);
  useEffect(() => {
    void readMixedChat().then(setRows);
  }, []);
  return <PlainMessages rows={rows} drawDistance={height * 1.5} />;
}

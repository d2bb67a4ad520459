/** @jsxImportSource react */
import { useEffect, useState } from 'react';
import { type PlainMessage, PlainMessages } from '../PlainMessages';

/** The newest messages of the long chat as plain text, in a list that begins at its end. */
export default function List() {
  const [rows, setRows] = useState<PlainMessage[]>([]);
  useEffect(() => {
    void window.bench.readLongChat().then((newest) => setRows(newest.reverse()));
  }, []);
  return (
    <PlainMessages
      rows={rows}
      maintainVisibleContentPosition={{ startRenderingFromBottom: true }}
    />
  );
}

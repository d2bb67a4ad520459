/** @jsxImportSource react */
import { useEffect, useState } from 'react';
import { Text } from 'react-native';

/** The newest messages of the long chat as plain text. */
export default function Rows() {
  const [rows, setRows] = useState<{ id: string; content: string }[]>([]);
  useEffect(() => {
    void window.bench.readLongChat().then(setRows);
  }, []);
  return rows.map(({ id, content }) => <Text key={id}>{content}</Text>);
}

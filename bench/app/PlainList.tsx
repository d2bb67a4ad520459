/** @jsxImportSource react */
import { FlashList } from '@shopify/flash-list';
import { useEffect, useState } from 'react';
import { Text, useWindowDimensions, View } from 'react-native';
import { readMixedChat } from './seedMixedChat';

/** The messages of the mixed chat as plain text. */
export function PlainList() {
  const { height } = useWindowDimensions();
  const [rows, setRows] = useState<{ id: string; content: string }[]>([]);
  useEffect(() => {
    void readMixedChat().then(setRows);
  }, []);
  return (
    <View style={{ height }}>
      {rows.length > 0 ? (
        <FlashList
          data={rows}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => <Text>{item.content}</Text>}
          drawDistance={height * 1.5}
        />
      ) : null}
    </View>
  );
}

/** @jsxImportSource react */
import { FlashList, type FlashListProps } from '@shopify/flash-list';
import { Text, useWindowDimensions, View } from 'react-native';

interface PlainMessagesProps extends Omit<FlashListProps<PlainMessage>, 'data' | 'renderItem'> {
  rows: PlainMessage[];
}

export interface PlainMessage {
  id: string;
  content: string;
}

/** Messages as plain text, in the kind of list that the app has them in. */
export function PlainMessages({ rows, ...options }: PlainMessagesProps) {
  const { height } = useWindowDimensions();
  return (
    <View style={{ height }}>
      {rows.length > 0 ? (
        <FlashList
          data={rows}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => <Text>{item.content}</Text>}
          {...options}
        />
      ) : null}
    </View>
  );
}

/** @jsxImportSource react */
import { FlashList, type FlashListProps } from '@shopify/flash-list';
import { Text, useWindowDimensions, View } from 'react-native';

export interface PlainMessage {
  id: string;
  role: string;
  content: string;
}

interface PlainMessageListProps extends Partial<FlashListProps<PlainMessage>> {
  rows: PlainMessage[];
}

/** Renders messages in the list component that the app uses, as plain text by default. */
export function PlainMessageList({ rows, ...options }: PlainMessageListProps) {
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

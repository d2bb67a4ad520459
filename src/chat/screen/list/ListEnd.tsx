import { View } from 'react-native';
import { ThemedActivityIndicator } from '@/ui/kit';

interface ListEndProps {
  /** For what floats over the end of the list. */
  space: number;
  /** Newer messages are on their way. */
  isLoading: boolean;
}

/** What stands below the last message. */
export const ListEnd = ({ space, isLoading }: ListEndProps) => (
  <View>
    {isLoading ? (
      <View className="h-11 items-center justify-center">
        <ThemedActivityIndicator size="small" variant="muted" />
      </View>
    ) : null}
    <View style={{ height: space }} />
  </View>
);

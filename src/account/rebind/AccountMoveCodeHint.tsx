import { View } from 'react-native';
import { ThemedText } from '@/ui/kit';

/** A drawing of the lower part of the sibling app's screen, with the button that shows the code. */
const TascalCodeButtonImage = () => (
  <View
    aria-hidden
    className="items-center gap-2 self-center overflow-hidden rounded-b-[24px] border-x-2 border-b-2 border-text/20 bg-surface px-6 pb-4 pt-3"
  >
    <View className="h-2.5 w-44 rounded-full bg-text/10" />
    <View className="h-2.5 w-44 rounded-full bg-text/10" />
    <View className="mt-1 rounded-full border-2 border-primary bg-primary/20 px-5 py-1.5">
      <ThemedText type="sm">獲取綁定碼</ThemedText>
    </View>
  </View>
);

/** Explains where users find the code for moving their account from Tascal, the sibling app. */
export const AccountMoveCodeHint = () => (
  <View className="gap-3 rounded-2xl bg-text/5 p-4">
    <ThemedText type="moment" className="font-medium">
      如何找到tascal綁定碼？
    </ThemedText>
    <ThemedText type="comment" className="text-text/70">
      打開tascal-發現-頁面最下方，點擊「獲取綁定碼」
    </ThemedText>
    <TascalCodeButtonImage />
  </View>
);

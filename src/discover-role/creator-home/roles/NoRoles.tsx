import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';

const noRolesImage = require('../../../../assets/images/creators/creator-home-empty.png') as number;

export function NoRoles({ isOwner }: { isOwner: boolean }) {
  const { t } = useTranslation();
  return (
    <View className="items-center gap-3 px-8 pt-[120px]">
      <Image source={noRolesImage} accessibilityLabel="" style={{ width: 100, height: 100 }} />
      <Text className="text-center text-[14px] leading-5 text-text/75">
        {t(isOwner ? '快来开始创作吧' : '暂无内容')}
      </Text>
    </View>
  );
}

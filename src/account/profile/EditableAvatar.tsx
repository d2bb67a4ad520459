import { Path } from 'react-native-svg';
import { View } from 'react-native';
import { useProfile } from '@/core/profile';
import { Icon } from '@/ui/icons/Icon';
import { Avatar, Button } from '@/ui/kit';

const PencilIcon = () => (
  <Icon width={14} view={[24, 24]}>
    <Path
      d="M4.5 19.5l.9-3.9a2 2 0 0 1 .5-.9L16 4.6a2.15 2.15 0 0 1 3.4 3.4L9.3 18.1a2 2 0 0 1-.9.5z"
      stroke="white"
      strokeWidth={2.2}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Icon>
);

export function EditableAvatar({ label, onPress }: { label: string; onPress: () => void }) {
  const { avatar, name } = useProfile().profile;
  return (
    <Button
      accessibilityLabel={label}
      className="overflow-visible rounded-full bg-surface p-1"
      style={{ boxShadow: '0 10px 30px #5B2A3B1F, 0 2px 6px #5B2A3B12' }}
      onPress={onPress}
    >
      <Avatar uri={avatar} size={120} name={name} />
      <View className="absolute bottom-1 right-1 h-8 w-8 items-center justify-center rounded-full border-[3px] border-surface bg-primary">
        <PencilIcon />
      </View>
    </Button>
  );
}

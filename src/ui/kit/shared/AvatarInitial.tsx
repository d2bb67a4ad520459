import { Text, View } from 'react-native';

interface AvatarInitialProps {
  name?: string;
  size: number;
}

/** The first letter of a name, as a placeholder for an avatar. */
export const AvatarInitial = ({ name = '', size }: AvatarInitialProps) => (
  <View
    aria-hidden
    className="absolute items-center justify-center"
    style={{ width: size, height: size }}
  >
    <Text
      allowFontScaling={false}
      className="font-medium text-text/40"
      style={{ fontSize: size * 0.42 }}
    >
      {Array.from(name.trim())[0]?.toUpperCase()}
    </Text>
  </View>
);

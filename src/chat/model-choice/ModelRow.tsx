import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { Coin } from '@/ui/icons';
import { getAiModelDescription, getAiModelName } from './modelNames';
import { ModelTag } from './ModelTag';
import type { AiModel } from './aiModels';

interface ModelRowProps {
  choice: AiModel;
  /** The price of one message, in Pirra (the app's currency). */
  price: number;
  isSelected: boolean;
  onSelect: (routingKey: string) => void;
}

export function ModelRow({ choice, price, isSelected, onSelect }: ModelRowProps) {
  const { routingKey, tags = [] } = choice;
  return (
    <Pressable
      accessibilityRole="radio"
      aria-checked={isSelected}
      className={cn(
        'min-h-[76px] w-full flex-row items-center gap-3 rounded-[20px] border px-4 py-3.5',
        isSelected ? 'border-primary bg-primary/10' : 'border-text/10 bg-surface',
      )}
      onPress={() => onSelect(routingKey)}
    >
      <View className="flex-1 gap-1">
        <View className="flex-row flex-wrap items-center gap-x-2 gap-y-1">
          <Text numberOfLines={1} className="shrink text-[16px] font-semibold leading-5 text-text">
            {getAiModelName(routingKey, [choice])}
          </Text>
          {tags.map((tag) => (
            <ModelTag key={tag} tag={tag} />
          ))}
        </View>
        <Text numberOfLines={2} className="text-[13px] leading-[18px] text-text/70">
          {getAiModelDescription(choice)}
        </Text>
      </View>
      <View className="flex-row items-center gap-1">
        <Coin size={18} />
        <Text className="text-[16px] font-semibold text-text">{price}</Text>
      </View>
    </Pressable>
  );
}

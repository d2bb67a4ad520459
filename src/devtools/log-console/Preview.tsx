import { Fragment } from 'react';
import { Text } from 'react-native';
import { KeyLabel } from './KeyLabel';
import { getEntries, getValueLabel, getValueType, isObjectLikeType } from './values';
import { getValueStyle, MUTED } from './valueStyles';

const SHOWN = 3;

/**
 * Shows a collection in one line, with its first entries. Nested collections are shown as "...".
 */
export function Preview({ value }: { value: object }) {
  const type = getValueType(value);
  const isList = type === 'array' || type === 'set';
  const entries = getEntries(value, SHOWN + 1);
  return (
    <Text className={getValueStyle(type)}>
      {`${getValueLabel(value)} ${isList ? '[' : '{'} `}
      {entries.slice(0, SHOWN).map(([key, child], index) => (
        <Fragment key={index}>
          {index > 0 ? <Text className={MUTED}>, </Text> : null}
          {isList ? null : <KeyLabel name={key} />}
          <PreviewedChild value={child} />
        </Fragment>
      ))}
      {entries.length > SHOWN ? ', ...' : ''}
      {isList ? ' ]' : ' }'}
    </Text>
  );
}

function PreviewedChild({ value }: { value: unknown }) {
  const type = getValueType(value);
  const label = isObjectLikeType(type) ? '...' : getValueLabel(value);
  return <Text className={getValueStyle(type)}>{label}</Text>;
}

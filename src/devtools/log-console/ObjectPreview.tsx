import { Fragment } from 'react';
import { Text } from 'react-native';
import { KeyLabel } from './KeyLabel';
import { getEntries, getValueLabel, getValueType, isObjectLikeType } from './loggedValues';
import { getValueStyle, MUTED_CLASS } from './valueStyles';

const MAX_ENTRIES = 3;

/**
 * Shows a collection in one line, with its first entries. Nested collections are shown as "...".
 */
export function ObjectPreview({ value }: { value: object }) {
  const type = getValueType(value);
  const isList = type === 'array' || type === 'set';
  const entries = getEntries(value, MAX_ENTRIES + 1);
  return (
    <Text className={getValueStyle(type)}>
      {`${getValueLabel(value)} ${isList ? '[' : '{'} `}
      {entries.slice(0, MAX_ENTRIES).map(([key, child], index) => (
        <Fragment key={index}>
          {index > 0 ? <Text className={MUTED_CLASS}>, </Text> : null}
          {isList ? null : <KeyLabel name={key} />}
          <EntryPreview value={child} />
        </Fragment>
      ))}
      {entries.length > MAX_ENTRIES ? ', ...' : ''}
      {isList ? ' ]' : ' }'}
    </Text>
  );
}

function EntryPreview({ value }: { value: unknown }) {
  const type = getValueType(value);
  const label = isObjectLikeType(type) ? '...' : getValueLabel(value);
  return <Text className={getValueStyle(type)}>{label}</Text>;
}

interface ChangedField<Fields> {
  /** The last known value on the server. */
  confirmedValue: Partial<Fields>[keyof Fields];
  newestChange: Partial<Fields>;
}

export const getFieldNames = <Fields extends object>(fields: Fields) =>
  Object.keys(fields) as (keyof Fields)[];

/**
 * Whether a field still shows the value of a change. If not, something else has replaced this value,
 * such as newer data from the server.
 */
export const isChangeShown = <Fields extends object>(
  change: Partial<Fields>,
  name: keyof Fields,
  shownFields: Partial<Fields>,
): boolean => JSON.stringify(shownFields[name]) === JSON.stringify(change[name]);

/**
 * The changes to one record that the server has not confirmed yet, and the values to show if the
 * server rejects a change. For example, if the server accepts the name "Bea" but rejects the later
 * name "Cleo", `end` returns "Bea".
 *
 * Each change must be a new object, because changes are compared by reference.
 */
export class UnconfirmedChanges<Fields extends object> {
  private readonly fields = new Map<keyof Fields, ChangedField<Fields>>();

  /** Adds a change. `shownFields` are the values that the user saw before the change. */
  begin(change: Partial<Fields>, shownFields: Partial<Fields>): void {
    for (const name of getFieldNames(change)) {
      const earlier = this.fields.get(name);
      const isEarlierShown = earlier && isChangeShown(earlier.newestChange, name, shownFields);
      const confirmedValue = isEarlierShown ? earlier.confirmedValue : shownFields[name];
      this.fields.set(name, { confirmedValue, newestChange: change });
    }
  }

  /**
   * Removes a change after its request has ended. `savedFields` is undefined if the request has
   * failed. Returns the confirmed values of the changed fields, except fields that the user has
   * changed again.
   */
  end(change: Partial<Fields>, savedFields?: Partial<Fields>): Partial<Fields> {
    const confirmedFields: Partial<Fields> = {};
    for (const name of getFieldNames(change)) {
      const field = this.fields.get(name);
      if (!field) continue;
      if (savedFields) field.confirmedValue = savedFields[name];
      if (field.newestChange !== change) continue;
      confirmedFields[name] = field.confirmedValue;
      this.fields.delete(name);
    }
    return confirmedFields;
  }
}

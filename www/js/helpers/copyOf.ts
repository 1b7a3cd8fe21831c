/** Of a record that could be stored: it shares nothing with the one that is held. */
export const copyOf = <Value>(value: Value) => JSON.parse(JSON.stringify(value)) as Value

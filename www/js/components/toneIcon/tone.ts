/**
 * The colour names that a look in toolLooks can choose from.
 */
export type Tone = 'green' | 'blue' | 'purple' | 'orange' | 'yellow' | 'red' | 'gray'

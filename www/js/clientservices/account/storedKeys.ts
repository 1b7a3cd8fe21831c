export { plainKeysOfMember } from '../../platform/plainKeys.ts'

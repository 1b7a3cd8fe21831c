import { shallowReactive } from 'vue'

/** All sliders have knobs of one size: the smallest that any of them has needed. It never grows back. */
export const sharedKnob = shallowReactive({ size: Infinity })

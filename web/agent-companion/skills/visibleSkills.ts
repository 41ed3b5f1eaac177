/*
 * Drops the built-in skills marked hidden, once, at module load.
 */
import { BUILTIN_SKILLS } from '@web/agent'

export const VISIBLE_SKILLS = BUILTIN_SKILLS.filter(({ hidden }) => !hidden)

/** What the intro's pages show after the first. Texts are named by the ends of their keys. */

export const INTRO_ICONS = {
  chat: 'bubble',
  remind: 'CalendarClockIcon',
  expand: 'OrbitIcon',
  skills: 'WandSparklesIcon',
}

export interface Bubble {
  from: 'user' | 'agent'
  /** Each line is made of one text or several. Those that end in "accent", "quote" or "voice" have looks of their own. */
  lines: string[][]
}

const user = (text: string): Bubble => ({ from: 'user', lines: [[text]] })
const agent = (...lines: (string | string[])[]): Bubble => ({
  from: 'agent',
  lines: lines.map((line) => [line].flat()),
})

export const INTRO_PAGES: { name: keyof typeof INTRO_ICONS; headline: string[]; bubbles?: Bubble[] }[] = [
  {
    name: 'chat',
    headline: ['headline_before', 'headline_accent'],
    bubbles: [
      user('voice'),
      user('user'),
      agent('agent_1'),
      agent('agent_2_intro', 'agent_2_quote', 'agent_2_outro_1', 'agent_2_outro_2'),
    ],
  },
  {
    name: 'remind',
    headline: ['headline_accent', 'headline_after'],
    bubbles: [
      user('user'),
      agent('agent_1'),
      agent('agent_2_1', ['agent_2_2_before', 'agent_2_2_accent', 'agent_2_2_after']),
    ],
  },
  {
    name: 'expand',
    headline: ['headline_before', 'headline_accent'],
    bubbles: [
      user('user'),
      agent('agent_1'),
      agent(
        'agent_2_intro',
        'agent_2_quote',
        ['agent_2_body_before', 'agent_2_body_accent', 'agent_2_body_after'],
        'agent_2_outro',
      ),
    ],
  },
  { name: 'skills', headline: ['headline_before', 'headline_accent'] },
]

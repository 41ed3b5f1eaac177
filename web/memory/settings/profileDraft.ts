/** The key of the profile as the user typed it, until the service has it. An empty text is a change too. */
export const PROFILE_DRAFT = 'draft:ai-profile'

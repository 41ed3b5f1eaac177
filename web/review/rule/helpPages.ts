/** On the help site. */
export const REVIEW_TUTORIAL = '/advance/lucky.html'
export const ARTICLE_ON_REVIEWING = '/thinking/review.html'

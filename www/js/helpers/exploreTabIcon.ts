/** The Explore tab's icon for texts that are shown as markup. Screen readers need a text of their own. */
export const exploreTabIcon = '<span class="explore-tab-icon" aria-hidden="true"></span>'

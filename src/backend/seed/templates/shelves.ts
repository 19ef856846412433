/** In the order of the gallery's filters. */
export const categories = {
  proposals: { name: "Proposals", description: "For the day you ask for money, a contract or a yes." },
  reports: { name: "Reports", description: "What happened, in figures that people can read from the back row." },
  meetings: { name: "Meetings", description: "For five people around a table, or everybody in one room." },
  plans: { name: "Plans", description: "What comes next, who does it, and by when." },
  teaching: { name: "Teaching", description: "Explain one thing well, then let people try it." },
  design: { name: "Design", description: "Large pictures and few words, for work that speaks for itself." },
  people: { name: "People", description: "Welcome them, keep them informed, take them somewhere." },
};

/**
 * Follows from the keys above, so a new category is known to the type at once, and one that is
 * removed shows up as a type error wherever it is still named.
 */
export type CategoryKey = keyof typeof categories;

/**
 * Templates refer to a maker by key, so name and details can be reworded freely, while a new key
 * has to be changed wherever it is used.
 */
export const makers = {
  ostrel: { name: "Ostrel", details: "From the people who make Ostrel" },
  northlight: { name: "Studio Northlight", details: "Two designers and a long table" },
  "amara-quist": { name: "Amara Quist", details: "Teacher and workshop host" },
};

/**
 * Derived like CategoryKey, so the list and its type can't drift apart.
 */
export type MakerKey = keyof typeof makers;

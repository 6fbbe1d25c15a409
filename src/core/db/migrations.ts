/** In the order in which they run. One that has run on somebody's phone is never changed. */
export const migrations = [
  {
    name: 'init1669973625577',
    up: `CREATE TABLE dict (
      id varchar PRIMARY KEY NOT NULL, codeName varchar, codeValue integer, createDate varchar, namepy varchar,
      flag integer NOT NULL, parentCode integer NOT NULL, rem varchar, showOrder integer, typeId integer,
      unitId integer, updatedDate varchar)`,
  },
]

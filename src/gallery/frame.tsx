import {NavigationContainer, useNavigation} from '@react-navigation/native'
import {type ComponentType, useEffect} from 'react'
import {Pressable, ScrollView} from 'react-native'
import {AppFrame} from '@/appFrame'
import {DividerLineH} from '@/component/basics/divider-line'
import {Page} from '@/component/basics/page'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {hideSplash} from '@/platform/splash'
import {createStack} from '@/platform/stack'

/** One component in its states, under the name of what it shows. */
export type Examples = Record<string, ComponentType>

const Stack = createStack()

/** Every example is a page of its own, found under its name in the address. */
export function Gallery({examples, path = ''}: {examples: Examples; path?: string}) {
  useEffect(hideSplash, [])
  const names = Object.keys(examples)
  const screens = Object.fromEntries(names.map(name => [name, path + name]))
  return (
    <AppFrame>
      <NavigationContainer
        linking={{prefixes: [], config: {initialRouteName: '部件' as never, screens: {部件: path, ...screens}}}}
      >
        <Stack.Navigator screenOptions={{headerShown: false}}>
          <Stack.Screen name="部件">{() => <Contents names={names} />}</Stack.Screen>
          {names.map(name => (
            <Stack.Screen
              key={name}
              name={name}
              component={examples[name] as ComponentType}
              // For those that show one record.
              initialParams={{id: 1}}
            />
          ))}
        </Stack.Navigator>
      </NavigationContainer>
    </AppFrame>
  )
}

function Contents({names}: {names: string[]}) {
  const navigation = useNavigation<any>()
  return (
    <Page>
      <NavigationHeader titleItem="部件" />
      <ScrollView style={{backgroundColor: DefaultTheme.colors.primaryBackgroundColor}}>
        {names.map(name => (
          <Pressable key={name} role="link" onPress={() => navigation.navigate(name)}>
            <Txt style={{padding: 12}}>{name}</Txt>
            <DividerLineH style={{marginLeft: 12}} />
          </Pressable>
        ))}
      </ScrollView>
    </Page>
  )
}

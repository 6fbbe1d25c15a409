export {createNativeStackNavigator as createEarlyStack} from '@react-navigation/native-stack'
